// Background downloads while the player is at home.

#include <gtest/gtest.h>

#include <filesystem>

#include "analytics/cache_miss_event.h"
#include "assets/background_downloader.h"
#include "camera_input/input_manager.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "platform/system/files.h"
#include "platform/system/folders.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

/// The content comes from separate services, so that a test can kill these and keep the backend.
struct Downloads : testing::Test {
  static const IBackgroundDownloader& GetDownloader() {
    return *GameService::Get().BackgroundDownloader;
  }

  void StayAtHomeForAWhile() {
    Player.WaitFor(
        "all downloads",
        [] {
          return GetDownloader().GetNumQueuedItems() == 0 &&
                 GetDownloader().GetNumActiveItems() == 0;
        },
        120);
  }

  void Play(std::string_view mission) {
    SCOPED_TRACE(mission);
    MissionPilot pilot(Player);
    MissionPilot::Start(mission);
    pilot.WaitUntilFighting();
    pilot.WaitUntilDecided();
    // The home needs the server for what the victory has unlocked.
    if (!Content.IsRunning()) Content.Restart();
    pilot.WaitUntilHome();
  }

  TemporaryFolder ContentFolder;
  TestServices Content{ContentFolder.GetPath()};
  ScriptedPlayer Player{{.Settings = {"ContentBaseUrl=" + Content.GetAddress() + "content/"},
                         .TakesPictures = false}};
};

TEST_F(Downloads, TheNextMissionIsDownloadedWhileThePlayerIsAtHome) {
  Player.WaitForStart();
  std::vector<std::string> missed;
  EventObservers events;
  events.OnClient(EventId::AssetLoadNotCached,
                  [&](const BackgroundDownloadCacheMissEventCookie& miss) {
                    missed.push_back(Format("{0} {1}", miss.Status, miss.AssetName));
                  });
  for (const char* mission : {"mission_bell_1", "mission_bell_2", "mission_bell_3"}) {
    StayAtHomeForAWhile();
    missed.clear();
    Content.Kill();
    Play(mission);
    EXPECT_EQ(missed, std::vector<std::string>());
  }
}

TEST_F(Downloads, ContinueOnceTheServerIsBack) {
  Player.WaitForStart();
  Player.WaitFor("a download", [] { return GetDownloader().GetNumActiveItems() > 0; });
  Content.Kill();
  // The home's pictures come from the content server, too.
  Player.Allow("");
  Player.Pass(1);
  const auto count = [] {
    return GetDownloader().GetNumQueuedItems() + GetDownloader().GetNumActiveItems();
  };
  const int due = count();
  Player.Pass(60);
  EXPECT_EQ(count(), due);
  Content.Restart();
  StayAtHomeForAWhile();
  Play("mission_bell_1");
}

TEST_F(Downloads, StopWhenTheDiskIsFull) {
  Player.WaitForStart();
  // A file takes the place of the cache's folder, so that all writing there fails. Repeated, since
  // downloads may create the folder again.
  const std::string cache = Folders::GetData() + "/bundles";
  Files::WriteAll(cache + ".full", ToBytes("full"));
  std::error_code error;
  do {
    std::filesystem::remove_all(cache, error);
    std::filesystem::rename(cache + ".full", cache, error);
  } while (error);
  Player.Allow("bundles");
  Player.Expect("no more bundles are downloaded ahead of need");
  Player.Pass(5);
  EXPECT_GT(GetDownloader().GetNumQueuedItems(), 10) << "nothing is fetched in vain";
  Play("mission_bell_1");
  Player.WaitFor("the report that he had to wait for downloads", [this] {
    return Player.GetServices().GetLog().find("EventCountBGDownloadMiss") != std::string::npos;
  });
}

}  // namespace
}  // namespace Vantor
