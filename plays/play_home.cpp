// From the start of the game to a mission and back, by clicks.

#include <gtest/gtest.h>

#include "battle/flow/campaign_battle_manager.h"
#include "game/game_service.h"
#include "platform/input/keys.h"
#include "player_meta/player_meta_utils.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

void OpenFirstStory(ScriptedPlayer& player) {
  player.WaitForStart();
  player.Click("ui_main_menu/campaign");
  player.Click("ui_campaign/story_bell");
}

TEST(Home, LeadsToAMissionAndBackToTheNextOne) {
  ScriptedPlayer player;
  const auto look = [&](std::string_view station) {
    player.Pass(1);
    player.Look(station);
  };
  player.WaitForStart();
  player.WaitToSee("ui_main_menu/campaign");
  player.Pass(1);
  look("hub");
  player.Click("ui_main_menu/campaign");
  look("stories");
  player.Click("ui_campaign/story_bell");
  look("missions");
  player.Click("mission_bell_2/Mission 2");
  player.WaitToSee("First win the mission before it.");
  player.Click("mission_bell_1/Mission 1");
  player.Click("Hard");
  player.WaitToSee("First win this mission with three stars.");
  player.Pass(4);
  look("details");
  player.Click("Choose a team");
  player.Click("ui_mission_details/Ember");
  player.Click("ui_mission_details/charRook/Rook");
  player.WaitToSee("Go");
  look("team");

  MissionPilot pilot(player);
  player.Click("Go");
  pilot.WaitUntilFighting();
  EXPECT_EQ(pilot.GetBattle().GetMissionUid(), "mission_bell_1");
  EXPECT_EQ(PlayerMetaUtils::GetCharacterSelection(), std::vector<std::string>{"charRook"});
  EXPECT_FALSE(player.Sees("ui_dialog_nav_top"));
  look("battle");
  pilot.WaitUntilHome();
  ASSERT_GT(PlayerMetaUtils::GetMissionStars("mission_bell_1"), 0);
  look("back");

  player.Click("ui_dialog_nav_top/HomeButton");
  OpenFirstStory(player);
  look("stars");
  player.Click("mission_bell_2/Mission 2");
  player.Click("Choose a team");
  player.Click("ui_mission_details/charRook/Rook");
  look("tired");
}

}  // namespace
}  // namespace Vantor
