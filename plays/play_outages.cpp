// The services are down during the first start, the end of a battle, or a night. Nothing may be
// lost, and the player can soon continue once the services are back.

#include <gtest/gtest.h>

#include "backend/client/connection/tarvo_client.h"
#include "backend/client/connection/tarvo_context.h"
#include "backend/client/request_queue.h"
#include "battle/states/battle_state.h"
#include "battle/states/state_transitioner.h"
#include "camera_input/input_manager.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "game/game_service.h"
#include "match/battle_match_info.h"
#include "match/battle_match_manager.h"
#include "match/running_battle.h"
#include "platform/input/key_code.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/player_model.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

struct Outages : testing::Test {
  Outages() {
    Player.GetServices().Grow({.HasAllCharacters = true});
    Player.WaitForStart();
    // Sounds and pictures come from the services, too, and may be missing.
    Player.Allow("");
  }

  /// Fights the current battle without services, which return after its end.
  void FightWithoutServices(const char* continue_button) {
    const std::string notice = Service::GetLang().Get(StringId::OUTAGE_DESC);
    MissionPilot pilot(Player);
    pilot.WaitUntilFighting();
    // Waits until all characters have been loaded.
    Player.Pass(8);
    Player.GetServices().Kill();
    Player.WaitFor(
        "the end",
        [&] {
          EXPECT_FALSE(Player.Sees(notice)) << "it would take the fight from him";
          return RunningBattle::HasMissionEnded();
        },
        MissionPilot::LONGEST_MISSION);
    Player.WaitToSee(notice);
    // The player was about to leave the results when the notice appeared.
    Player.Pass(1);
    Player.Press(KeyCode::RETURN);
    Player.Look("notice", 60);
    Player.GetServices().Restart();
    Player.WaitUntilGone(notice);
    pilot.WaitUntilHome(continue_button);
    Player.WaitForBackend();
    EXPECT_TRUE(Player.GetServices().GetAccount(GameService::Get().TarvoContext->PlayerId) ==
                *PlayerMetaUtils::GetPlayer());
  }

  ScriptedPlayer Player;
};

TEST_F(Outages, AMissionIsRecordedAfterwards) {
  MissionPilot::Start("mission_bell_1");
  FightWithoutServices(MissionPilot::CONTINUE_BUTTON);
  EXPECT_GT(PlayerMetaUtils::GetMissionStars("mission_bell_1"), 0);

  // A fight can also begin in an outage, with what has been loaded before.
  const std::string notice = Service::GetLang().Get(StringId::OUTAGE_DESC);
  Player.GetServices().Kill();
  GameService::Get().TarvoClient->GetRequestQueue()->ForceKeepAlive();
  Player.WaitToSee(notice);
  MissionPilot::Start("mission_bell_1");
  MissionPilot(Player).WaitUntilFighting();
  EXPECT_FALSE(Player.Sees(notice));
}

TEST_F(Outages, AMatchAgainstABotIsRecordedAfterwards) {
  const auto search = std::make_shared<BattleMatchManager>();
  bool is_found = false;
  search->StartSearch([&] { is_found = true; }, {}, {"charRook", "charEmber", "charMarrow"},
                      "squad_dockhands", "vexpvp1");
  Player.WaitFor("the match", [&] { return is_found; });
  const int32_t rating = PlayerMetaUtils::GetArenaRating();
  GameService::Get().StateTransitioner->TransitionToState(
      std::make_shared<BattleState>(VantorGameMode::ArenaPvP, search->GetMatchInfo(), ""));
  FightWithoutServices(MissionPilot::ARENA_CONTINUE_BUTTON);
  EXPECT_NE(PlayerMetaUtils::GetArenaRating(), rating);
}

/// The services go down after the log line that contains the parameter.
struct FirstStart : testing::TestWithParam<const char*> {};

TEST_P(FirstStart, LeadsToTheFirstBattleAfterAnOutage) {
  ScriptedPlayer player(
      {.Settings = {"IsTutorialDisabled=false"}, .TakesPictures = false, .IsGreeted = true});
  player.Allow("");
  player.WaitFor(GetParam(), [&] {
    player.TryClick("ui_dialog_small/OK");
    return player.HasLogged(GetParam());
  });
  player.GetServices().Kill();
  const std::string notice = Service::GetLang().Get(StringId::OUTAGE_DESC);
  player.WaitToSee(notice);
  player.Pass(60);
  player.GetServices().Restart();
  player.WaitUntilGone(notice, 3);
  player.WaitForStart();
  player.WaitToSee("ui_mission_intro");
}

INSTANTIATE_TEST_SUITE_P(, FirstStart,
                         testing::Values("LoggingStartupTask took", "OnConnect mapId"));

/// The parameter is the button of the screen that stays open; empty for the hub.
struct Night : testing::TestWithParam<std::string> {};

TEST_P(Night, WithoutServicesLosesNoProgressAndThePlayerCanSoonContinue) {
  constexpr int kHour = 3600;
  constexpr const char* kGreeting = "ui_login_rewards/BtnConfirmTemplate";
  ScriptedPlayer player({.TakesPictures = false, .IsGreeted = true});
  player.GetServices().Grow(
      {.Level = 12, .IsRich = true, .Tutorials = {{"Script_tutorial_fue_arena2"}}});
  player.WaitForStart();
  player.Click(kGreeting);
  player.Step(10 * kHour);
  player.Pass(8);
  player.WaitForBackend();
  if (!GetParam().empty()) player.Click("ui_main_menu/" + GetParam());
  player.Pass(2);
  player.WaitForBackend();

  player.Allow("");
  player.GetServices().Kill();
  const int32_t pennies = PlayerMetaUtils::GetInventoryQuantity("item_cur_soft");
  ASSERT_TRUE(PlayerMetaUtils::ConvertHardToSoftCurrency(100, "", ""));
  for (int second = 0; second < 12 * kHour; second++) player.Step(1);
  const auto& queue = GameService::Get().TarvoClient->GetRequestQueue();
  EXPECT_LT(queue->GetNumUnsentCommands(), 10);

  player.GetServices().Restart();
  const std::string notice = Service::GetLang().Get(StringId::OUTAGE_DESC);
  double free_after = 0;
  for (double passed = 0; passed < 15; passed += ScriptedPlayer::FRAME_SECONDS) {
    player.Step();
    if (player.Sees(notice) || !Service::GetUserInput().IsEnabled()) free_after = passed;
  }
  EXPECT_LT(free_after, 3);
  player.WaitForBackend();
  EXPECT_GE(PlayerMetaUtils::GetInventoryQuantity("item_cur_soft"), pennies + 100);
  EXPECT_TRUE(player.GetServices().GetAccount(GameService::Get().TarvoContext->PlayerId) ==
              *PlayerMetaUtils::GetPlayer());
  if (!GetParam().empty()) player.Click("ui_dialog_nav_top/HomeButton");
  player.Click(kGreeting);
}

INSTANTIATE_TEST_SUITE_P(, Night, testing::Values("", "alliance", "store"));

}  // namespace
}  // namespace Vantor
