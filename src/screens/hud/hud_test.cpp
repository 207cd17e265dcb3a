#include <gtest/gtest.h>

#include "core/collections/tuples.h"
#include "screens/hud/hud_damage_feedback.h"
#include "screens/hud/hud_notifications.h"
#include "screens/hud/hud_screen.h"
#include "screens/hud/overlays/countdown_screens.h"
#include "screens/hud/weapon_meters.h"
#include "testing/test_screens.h"
#include "testing/test_script.h"

namespace Vantor {
namespace {

/// The HUD of a mission, without a battle. `play_by_hand` tests what needs a hero.
class Hud : public testing::Test {
 protected:
  void SetUp() override {
    hud_->Open(ScreenMode::Main);
    screens_.WaitToSee("TriggerButton");
  }
  void TearDown() override {
    EXPECT_EQ(screens_.GetErrors(), std::vector<std::string>());
    EXPECT_EQ(screens_.GetWarnings(), std::vector<std::string>());
  }
  bool SeesAfter(double seconds, std::string_view path) {
    screens_.Pass(seconds);
    return screens_.Sees(path);
  }

  TestScreens screens_;
  OwnedScreen<HudScreen> hud_ = CreateScreen<HudScreen>(VantorGameMode::ArenaPvE, nullptr);
};

TEST_F(Hud, QueuesBannersWhileItIsHidden) {
  TestScript script(
      "first: HudShowNotificationNode\n String Id = LEVEL_UP\n Show Icon = true\n"
      "second: HudShowNotificationNode\n String Id = CHARACTER_LEVEL_FORMAT\n String Arg = x\n"
      "hide: HudSetVisibleNode\nshow: HudSetVisibleNode\n Function = true");
  for (const char* input : {"hide.Trigger", "first.Trigger", "second.Trigger"}) script.Fire(input);
  EXPECT_FALSE(SeesAfter(10, "TriggerButton"));
  script.Fire("show.Trigger");
  EXPECT_TRUE(SeesAfter(2.5, "MainIconElement/Level up"));
  EXPECT_FALSE(screens_.Sees("MainNoIconElement"));
  EXPECT_TRUE(SeesAfter(2, "MainNoIconElement/Level x"));
  EXPECT_FALSE(screens_.Sees("MainIconElement"));
  EXPECT_FALSE(SeesAfter(3, "MainNoIconElement"));
}

TEST_F(Hud, ABannerStaysWhileItsConditionIsTrue) {
  bool is_silent = true;
  HudNotificationModel warning;
  warning.StringId = StringId::UI_LINE_SILENT;
  warning.IsTrue = [&] { return is_silent; };
  SendClientEvent(EventId::HudNotificationShown, warning);
  for (int time = 0; time < 3; time++) {
    EXPECT_TRUE(SeesAfter(HudNotifications::MESSAGE_DURATION / 2, "Nothing comes through …"));
    screens_.Pass(HudNotifications::MESSAGE_DURATION / 2);
  }
  is_silent = false;
  EXPECT_FALSE(SeesAfter(HudNotifications::MESSAGE_DURATION, "Nothing comes through …"));
}

TEST_F(Hud, CannotBeTouchedThroughItsScrim) {
  EXPECT_TRUE(screens_.CanTouch("TriggerButton"));
  hud_->ShowScrim();
  screens_.Step();
  EXPECT_FALSE(screens_.CanTouch("TriggerButton")) << "a held trigger would act after the battle";
}

TEST_F(Hud, TheClockWarnsOnceInTheLastSeconds) {
  SendClientEvent(EventId::HudCountdownTimerToggled, Boxed(true));
  EXPECT_FALSE(SeesAfter(0.5, "TimerPveElement"));
  SendClientEvent(EventId::HudCountdownTimerUpdated, Boxed(65.F));
  EXPECT_TRUE(SeesAfter(0.5, "TimerPveUnitSection2Label"));
  EXPECT_EQ(hud_->GetElements().GetTimerPveUnitSection2Label().GetText(), "01");
  EXPECT_EQ(hud_->GetElements().GetTimerPveUnitSection1Label().GetText(), "05");

  for (const int32_t seconds : {11, 10, 9, -4}) {
    SendClientEvent(EventId::HudCountdownTimerUpdated, Boxed(seconds));
    EXPECT_EQ(SeesAfter(0.5, "Ten seconds!"), seconds <= 10) << seconds;
  }
  EXPECT_EQ(hud_->GetElements().GetTimerPveUnitSection1Label().GetText(), "00");
  EXPECT_FALSE(SeesAfter(3, "Ten seconds!"));

  // The next countdown warns again.
  for (const int32_t seconds : {60, 10}) {
    SendClientEvent(EventId::HudCountdownTimerUpdated, Boxed(seconds));
    EXPECT_EQ(SeesAfter(0.5, "Ten seconds!"), seconds <= 10) << seconds;
  }
}

TEST_F(Hud, EachScriptedWarningGetsANewIdAndADangerAlertTimesOut) {
  TestScript script(
      "warn: HudProjectileWarningNode\nalert: HudSetDangerAlertActiveNode\n Function = true");
  for (const char* id : {"1", "2"}) {
    EXPECT_EQ(script.Fire("warn.Trigger"), "warn.Out");
    EXPECT_EQ(script.Read("warn.Warning Id"), id);
  }
  EXPECT_FALSE(SeesAfter(0.5, "DangerAlertElement")) << "they were for nobody";
  script.Fire("alert.Trigger");
  EXPECT_TRUE(SeesAfter(2.5, "DangerAlertElement"));
  EXPECT_FALSE(SeesAfter(1, "DangerAlertElement"));
}

TEST_F(Hud, AScriptFlashesOnlyTheChosenButtons) {
  TestScript script(
      "on: HudToggleFlashingNode\n Fire Special Button = true\n Dash Right Button = true\n"
      "off: HudToggleFlashingNode");
  script.Fire("on.Trigger");
  EXPECT_TRUE(SeesAfter(0.3, "ability_light") && screens_.Sees("right_light"));
  EXPECT_FALSE(screens_.Sees("trigger_light") || screens_.Sees("left_light"));
  script.Fire("off.Trigger");
  EXPECT_FALSE(SeesAfter(0.3, "ability_light") || screens_.Sees("right_light"));
}

TEST(BattleCountdown, EndsWhenTheMatchBeginsEvenAfterSlowLoading) {
  TestScreens screens;
  for (const auto& [battle_time, seconds_left] :
       {std::pair(1000, 4), {3000, 2}, {5000, 0}, {16000, 0}}) {
    SCOPED_TRACE(battle_time);
    bool is_over = false;
    const auto countdown = CreateScreen<BattleCountdownIntroScreen>([&] { is_over = true; });
    Service::GetScreenManager().PreloadAndInstantiateScreen(countdown);
    screens.WaitFor([&] { return countdown->IsInstantiated(); });
    countdown->QueueCountdown(battle_time);
    EXPECT_EQ(is_over, seconds_left == 0);
    screens.Pass(seconds_left + 0.1);
    EXPECT_TRUE(is_over);
  }
}

TEST(HitIndicator, PointsToWhereTheShotCameFrom) {
  const Vector3 ahead = {0, 0, 1};
  EXPECT_NEAR(HudDamageFeedback::GetHitIndicatorAngle(ahead, {0, 0, -1}), 0, 0.01);
  // A shot that flies to the right came from the left, which is counter-clockwise.
  EXPECT_NEAR(HudDamageFeedback::GetHitIndicatorAngle(ahead, {1, 0, 0}), 90, 0.01);
}

TEST(HeatMeter, IsEmptyWhenCoolAndNotFullBeforeItOverheats) {
  EXPECT_EQ(WeaponHeatMeterView::GetDisplayedHeat(0), 0);
  EXPECT_NEAR(WeaponHeatMeterView::GetDisplayedHeat(1), 0.95, 0.001);
}

}  // namespace
}  // namespace Vantor
