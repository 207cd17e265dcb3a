// Most screens and popups of the home, by clicks: with much memory and with little, in 2026 and in
// 2041.

#include <gtest/gtest.h>

#include "backend/client/connection/tarvo_context.h"
#include "game/game_service.h"
#include "platform/scenes/application.h"
#include "platform/system/memory.h"
#include "player_meta/player_meta_utils.h"
#include "screens/home/home_menus_manager.h"
#include "testing/play/home_places.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

constexpr double kDay = 86'400;

class Places : public testing::Test {
 protected:
  /// Makes new players experienced, and creates one who becomes the rival of the test's own player.
  void SetUpPlayers() {
    services_.Grow({.Level = 12, .Tutorials = {{"Script_tutorial_fue_arena2"}}});
    ScriptedPlayer({.TakesPictures = false, .Services = &services_}).WaitForStart();
  }

  const TemporaryFolder folder_;
  TestServices services_{folder_.GetPath(), {.ShippedFolder = GetSampleContent()}};
};

// This test is the first, since it measures the memory of the whole process.
TEST_F(Places, CanAllBeVisitedIn2041AndUseLessThan300MiB) {
  services_.PassTime(15 * 365 * kDay);
  SetUpPlayers();
  ScriptedPlayer player({.TakesPictures = false, .Services = &services_});
  player.WaitForStart();
  player.Reach("ui_main_menu/campaign");
  player.ForgetScreens();
  // Battles reload the menus like this.
  GameService::Get().HomeMenusManager->UnloadAllMenus();
  GameService::Get().HomeMenusManager->LoadAllMenus({});
  for (const HomePlace& place : GetHomePlaces(/*is_in_alliance=*/false)) {
    GoTo(player, place);
    GoHome(player);
  }
#ifndef __SANITIZE_ADDRESS__  // The sanitizers need memory of their own.
  EXPECT_LT(Memory::GetPssSlow(), 300 << 20) << "but for what earlier tests have left";
#endif
}

TEST_F(Places, CanAllBeReachedAndLeftByClicks) {
  SetUpPlayers();
  ScriptedPlayer player({.Services = &services_});
  player.WaitForStart();
  for (const HomePlace& place : GetHomePlaces(/*is_in_alliance=*/false)) {
    GoTo(player, place);
    player.Look(place.Screen, 1.2);
    GoHome(player);
  }
}

TEST_F(Places, TheRewardForWinningADailyRivalryIsPaidOnce) {
  SetUpPlayers();
  ScriptedPlayer player({.Services = &services_});
  player.WaitForStart();
  player.Reach("ui_main_menu/DailyRivalButton");
  services_.Grow({.PlayerId = GameService::Get().TarvoContext->PlayerId, .ArenaWins = 2});
  services_.PassTime(kDay);
  player.Restart();
  player.Reach("ui_main_menu/BtnCollectRivalRewardTemplate");
  player.Look("victory", 1);
  EXPECT_EQ(player.Read("ui_main_menu/YesterdaysRivalWinResultLabel"),
            "The purse is yours, 2 to 0: 96 ribbons.");
  const int ribbons = PlayerMetaUtils::GetInventoryQuantity("item_cur_pvp");
  const Vector2 claim = player.Reach("ui_main_menu/BtnCollectRivalRewardTemplate");
  player.ClickAt(claim);
  player.ClickAt(claim);
  player.WaitForBackend();
  EXPECT_EQ(PlayerMetaUtils::GetInventoryQuantity("item_cur_pvp"), ribbons + 96);
}

TEST_F(Places, TheHubShowsALostDailyRivalryAfterMidnight) {
  SetUpPlayers();
  ScriptedPlayer player({.Services = &services_});
  player.WaitForStart();
  player.Reach("ui_main_menu/DailyRivalTimerLabel");
  player.Step(kDay / 2 - 15);
  player.WaitToSee("ui_main_menu/YesterdaysRivalLossResultLabel");
  // The defeat is shown until the player leaves the hub.
  player.Step(3600);
  player.Pass(1);
  EXPECT_TRUE(player.Sees("ui_main_menu/YesterdaysRivalLossResultLabel"));
  player.Click("ui_main_menu/tasks");
  player.Pass(1);
  GoHome(player);
  player.WaitToSee("ui_main_menu/DailyRivalTimerLabel");
  // The next rival comes while the player looks at another window.
  Application::SetFocused(false);
  player.Step(kDay);
  player.Pass(1);
  Application::SetFocused(true);
  player.WaitToSee("ui_main_menu/YesterdaysRivalLossResultLabel");
  // Another rival comes while the home is hidden, and a battle follows on a device with little
  // memory.
  player.Click("ui_main_menu/tasks");
  player.Step(kDay);
  player.Pass(1);
  player.ForgetScreens();
  GameService::Get().HomeMenusManager->UnloadAllMenus();
  GameService::Get().HomeMenusManager->LoadAllMenus({});
  player.WaitToSee("ui_main_menu/YesterdaysRivalLossResultLabel");
}

TEST_F(Places, ATaskThatUnlocksASquadShowsAPopup) {
  SetUpPlayers();
  ScriptedPlayer player({.Services = &services_});
  player.WaitForStart();
  MissionPilot::WinFirstStory();
  player.Click("ui_main_menu/tasks");
  player.Click("ui_operations/persistent_btn");
  while (!player.Sees("ui_dialog_unlock_squad")) {
    player.Click("task_stars/PrimaryButton");
    player.Pass(2);
  }
  player.Look("squad");
  player.Click("ui_dialog_unlock_squad/ConfirmTemplate");
  EXPECT_TRUE(PlayerMetaUtils::GetSquadDataIfUnlocked("squad_lamplighters"));
}

}  // namespace
}  // namespace Vantor
