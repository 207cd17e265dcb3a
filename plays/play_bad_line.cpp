// Web replies are late or lost, or the services are down for a night.

#include <gtest/gtest.h>

#include "backend/client/connection/tarvo_context.h"
#include "camera_input/input_manager.h"
#include "game/game_service.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/player_model.h"
#include "testing/bad_line.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

TEST(BadLine, GameAndBackendStillHaveTheSameAccount) {
  for (const auto& [seconds, lost_share] : {std::pair(3.0F, 0.0F), {0.0F, 0.4F}}) {
    SCOPED_TRACE(seconds);
    const BadLine line(seconds, lost_share);
    ScriptedPlayer player({.TakesPictures = false});
    player.GetServices().Grow({.HasAllCharacters = true});
    player.Pass(20);
    player.WaitForStart();
    player.Click("ui_main_menu/DAILY_CRATE");
    player.Click("ui_reward_results/Go on");
    MissionPilot pilot(player);
    pilot.Start("mission_bell_1");
    pilot.WaitUntilHome();
    player.WaitForBackend();
    EXPECT_GT(PlayerMetaUtils::GetMissionStars("mission_bell_1"), 0);
    EXPECT_TRUE(player.GetServices().GetAccount(GameService::Get().TarvoContext->PlayerId) ==
                *PlayerMetaUtils::GetPlayer());
  }
}

TEST(BadLine, ThePlayerCanActThreeSecondsAfterANightWithoutServices) {
  ScriptedPlayer player({.TakesPictures = false});
  player.GetServices().Grow(
      {.HasAllMissions = true, .Tutorials = {{"Script_tutorial_fue_arena2"}}});
  player.WaitForStart();
  player.Click("ui_main_menu/store");
  player.WaitForBackend();
  player.Allow("");
  player.GetServices().Kill();
  for (int minutes = 0; minutes < 12 * 60; minutes++) player.Step(60);
  player.GetServices().Restart();
  player.Pass(3);
  for (int i = 0; i < 300; i++) {
    player.Step();
    ASSERT_TRUE(Service::GetUserInput().IsEnabled());
  }
}

}  // namespace
}  // namespace Vantor
