// The start-up, its failures, and reloads.

#include <gtest/gtest.h>

#include "camera_input/input_manager.h"
#include "content/configs/pref_constants.h"
#include "content/lang.h"
#include "game/event_observers.h"
#include "game/fatal_error.h"
#include "game/game_service.h"
#include "platform/realtime/realtime_host.h"
#include "platform/system/memory.h"
#include "platform/system/preferences.h"
#include "screens/base/alert_screen.h"
#include "services/content_server/content_server.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

// Plays the game's start-up from launch to a usable state, or to the error that ends it. Each test
// drives a ScriptedPlayer and judges the result by the log, the services or the screen. The
// failure tests run a local server and pass its address in the player's settings. That server is
// created before the player, so it is destroyed after it.
TEST(Start, RunsAllStartupTasksAndUsesTheChosenLanguage) {
  ScriptedPlayer player;
  player.Look("loading", 0.5);
  player.WaitForStart();
  player.Look("started", 2);
  EXPECT_TRUE(Service::GetUserInput().IsEnabled());
  EXPECT_TRUE(player.HasLogged("FinalPrepStartupTask took"));

  // The preference is stored while the game runs and checked after a restart. The Austrian locale
  // must resolve to the German one, de-DE.
  Preferences::SetText(PrefConstants::PREF_LOCALE, "de_AT");
  player.Restart();
  EXPECT_EQ(Service::GetLang().GetLocale(), "de-DE");
}

TEST(Start, CanBeReloadedAtAnyTime) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  // Requests each reload three frames later in the start-up than the previous one.
  for (int frames = 1; frames < 100; frames += 3) {
    SCOPED_TRACE(frames);
    // Two requests are sent back to back, so the second arrives while the first is pending. The
    // log checks below rely on this order.
    SendClientEvent(EventId::AlertReloadButtonClicked);
    SendClientEvent(EventId::UpdateNowButtonClicked);
    // The controller must be seen to vanish first. Otherwise the old game's controller would
    // satisfy the next wait at once.
    player.WaitFor("the old game to end",
                   [] { return !GameService::Get().DevicePlatformController; });
    player.WaitFor("the new one to listen",
                   [] { return static_cast<bool>(GameService::Get().DevicePlatformController); });
    // The pause grows from 1 to 97 frames over 33 rounds.
    player.Pass(frames * ScriptedPlayer::FRAME_SECONDS);
  }
  // The last reload was left partway through its start-up, so it must still finish.
  player.WaitForStart();
  EXPECT_TRUE(player.HasLogged("GameReloadStarted:AlertReloadButtonClicked"));
  EXPECT_FALSE(player.HasLogged("UpdateNowButtonClicked")) << "only the first request counts";
  EXPECT_NE(player.GetServices().GetLog().find(R"("Metric":"EventCountForceReload")"),
            std::string::npos)
      << "a reload's own record leaves before the connection ends";
}

TEST(Start, TwentyReloadsLeakNoMemory) {
  ScriptedPlayer player({.TakesPictures = false});
  const auto measure_after = [&](int reloads) {
    for (int i = 0; i < reloads; i++) {
      player.WaitForStart();
      // Every second reload, beginning with the first, happens with an alert open.
      if (i % 2 == 0) AlertScreen::ShowModal("Open", "during the reload");
      player.Pass(2);
      SendClientEvent(EventId::LocaleConfirmButtonClicked);
    }
    player.WaitForStart();
    return Memory::GetHeapBytes();
  };
  // Five reloads set the baseline, so that memory allocated once and kept is not counted as a
  // leak.
  const int64_t warm = measure_after(5);
  // The limit is 65536 bytes over 15 further reloads, so a steady leak of about 4.4 KB per reload
  // fails.
  EXPECT_LT(measure_after(15) - warm, 64 << 10);
}

TEST(Start, ContinuesIfTheRelayNeverAnswers) {
  // A server that accepts packets and never answers.
  const auto silent = RealtimeHost::Listen(RealtimeProtocol::Udp, "127.0.0.1", 0);
  // Listening on port 0 lets the system pick a free port, which is read back here.
  ScriptedPlayer player(
      {.Settings = {"RelayNameServer=127.0.0.1:" + std::to_string(silent->GetPort())},
       .TakesPictures = false});
  player.Expect("Relay QOS: Could not connect to Name Server");
  player.Expect("Relay regions not found");
  player.WaitForStart();
}

TEST(Start, ShowsAnErrorIfTextsOrArtAreMissing) {
  for (const char* file : {"strings_en", "asset_manifest", "asset_sim_data", "android/android"}) {
    SCOPED_TRACE(file);
    ContentServer content(GetSampleContent() + "/content");
    // The fault is permanent, so retries cannot hide it.
    content.SetFault(ContentFault::NotFound, ContentServer::ALWAYS, file);
    ScriptedPlayer player(
        {.Settings = {"ContentBaseUrl=" + content.GetAddress()}, .TakesPictures = false});
    player.Allow("");
    player.Expect(Format("(Code {0})", static_cast<int>(FatalErrorEnum::PatchFileLoad)));
    player.WaitToSee("Something went wrong");
  }
}

TEST(Start, AServerExitsIfItsContentIsMissing) {
  // The expected code depends on the file: a missing manifest fails under a different code than a
  // missing sheet.
  for (const auto& [file, failure] : {std::pair("manifest.", FatalErrorEnum::ContentManagerStartup),
                                      std::pair("loot.json", FatalErrorEnum::PatchFileLoad)}) {
    ContentServer content(GetSampleContent() + "/content");
    content.SetFault(ContentFault::NotFound, 99, file);
    ScriptedPlayer server(
        {.Settings = {"IsHeadlessServer=true", "ContentBaseUrl=" + content.GetAddress()},
         .TakesPictures = false});
    server.Allow("");
    server.Expect(Format("Fatal error encountered (Code {0})", static_cast<int>(failure)));
    // The game must ask to quit by itself before the test calls Quit, whose result must match the
    // failure's exit code.
    server.WaitFor("the end", Application::IsQuitRequested);
    EXPECT_EQ(server.Quit(), GetExitCode(failure));
  }
}

}  // namespace
}  // namespace Vantor
