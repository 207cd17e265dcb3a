// Rewards for logging in and for tasks.

#include <gtest/gtest.h>

#include "backend/client/connection/tarvo_context.h"
#include "game/game_service.h"
#include "player_meta/player_meta_utils.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

// Follows one player through the greeting, a second greeting, a claimed task and a restart. Each
// step starts from the screen that the one before it leaves open, so the order matters.
TEST(Tasks, ShowTheDailyGreetingOnceAndPayEachRewardOnce) {
  ScriptedPlayer player({.IsGreeted = true});
  player.WaitForStart();
  player.WaitToSee("ui_login_rewards");
  EXPECT_FALSE(player.Sees("ui_dialog_nav_top/item_cur_soft"));
  player.Look("greeting", 1.5);
  player.Click("ui_login_rewards/CalButton");
  player.Look("month", 1);
  EXPECT_TRUE(player.Sees("ui_login_reward_calendar/Day 28")) << "the best one";
  player.Click("ui_login_reward_calendar/RewardItemButton/Day 22");
  player.WaitToSee("ui_item_modal");
  player.Look("a day");
  player.WaitUntilGone("ui_item_modal");
  player.Click("Seven days");
  player.Look("week");
  player.Click("ui_dialog_nav_top/BackButton");
  EXPECT_FALSE(player.Sees("ui_login_rewards")) << "once a day is enough";

  // Opening the free crate also completes a daily task.
  player.Click("ui_main_menu/DAILY_CRATE");
  player.WaitToSee("Go on");
  // As if the game had logged in again at midnight.
  GameService::Get().TarvoContext->HasLoginRewards = true;
  // The greeting was requested while the crate was still open, so it has to appear after this
  // click.
  player.Click("Go on");
  player.Reach("ui_login_rewards/Done");
  EXPECT_FALSE(player.TryClick("ui_main_menu/tasks")) << "the greeting lies above the home";
  player.Click("ui_login_rewards/Done");
  player.Reach("ui_main_menu/tasks");
  player.Look("hub");
  // Earlier requests have to finish before the balance is read, so that the difference below comes
  // from the task alone.
  player.WaitForBackend();
  const int before = PlayerMetaUtils::GetInventoryQuantity("item_cur_soft");
  player.Click("ui_main_menu/tasks");
  player.Look("tasks", 1);
  // The position is kept because the second click must hit the same place even if the button is
  // gone by then. A double payment would show as 400 instead of 200.
  const Vector2 claim = player.Reach("daily_open_any_crate/PrimaryButton");
  player.ClickAt(claim);
  player.ClickAt(claim);
  EXPECT_EQ(PlayerMetaUtils::GetInventoryQuantity("item_cur_soft"), before + 200);
  player.Look("paid");
  player.WaitUntilGone("daily_open_any_crate");
  player.Click("Always");
  player.Look("lasting tasks", 1);
  // The claim has to reach the backend before the restart, which then shows that the claim was
  // stored and not just hidden on the screen.
  player.WaitForBackend();
  player.Restart();
  player.Click("ui_main_menu/tasks");
  player.WaitToSee("daily_play_arena");
  EXPECT_FALSE(player.Sees("daily_open_any_crate"));
}

TEST(Tasks, AnOpenGameGreetsThePlayerEachDayLikeARestartedOne) {
  constexpr double kDay = 86'400;
  // Plays the same three days with or without a restart after each, and returns the final balance,
  // so the two runs can be compared.
  const auto live_three_days = [](bool restarts) {
    ScriptedPlayer player({.TakesPictures = false, .IsGreeted = true});
    player.WaitForStart();
    for (int day = 1; day <= 3; day++) {
      player.Click("ui_login_rewards/Done");
      player.Reach("ui_main_menu/tasks");
      player.WaitForBackend();
      // Each pass greets once and then moves the clock by a day, so the streak equals the loop
      // counter: 1, 2, 3.
      EXPECT_EQ(PlayerMetaUtils::GetPlayerConsecutiveLiveDays(), day);
      player.Step(kDay);
      if (restarts) player.Restart();
    }
    player.WaitToSee("ui_login_rewards");
    return PlayerMetaUtils::GetInventoryQuantity("item_cur_soft");
  };
  EXPECT_EQ(live_three_days(false), live_three_days(true));
}

}  // namespace
}  // namespace Vantor
