#pragma once

#include <string>

#include "camera_input/input_observer.h"
#include "core/host/tickers.h"
#include "platform/system/subscription.h"
#include "screens/base/game_screen.h"
#include "screens/tasks/login_rewards.h"
#include "ui/bindings/item_modal_elements.h"
#include "ui/bindings/login_reward_calendar_elements.h"
#include "ui/bindings/template_login_reward_calendar_item_elements.h"
#include "ui/widgets/radio_group.h"

namespace Vantor {

/// The monthly and the seven-day login rewards. A tap on a reward shows its details.
class LoginRewardsCalendarScreen final : public GameScreen<LoginRewardCalendarElements>,
                                         private IInputObserver {
  static constexpr int CONSECUTIVE_LOGIN_MAX_ROW_ITEMS = 4;
  static constexpr int ITEM_MODAL_DISPLAY_COUNTDOWN_SECONDS = 8;
  /// Time before taps elsewhere close a reward's details: the tap that opens them must not.
  static constexpr int SECONDS_BEFORE_TAPS_CLOSE = 2;

  enum class DayState { Ahead, Collected, Missed };

  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;
  void FillLists();
  void AddDay(IListBox& list, const LoginRewards::Reward& reward, int day, DayState state);
  void ToggleCalendarTabs(bool is_month);
  void ShowItemDetails(const LoginRewards::Reward& reward, const IButton& button);
  void HideModal();
  EatResponse OnRelease(const TouchInfo& touch) override;

  TemplateLoader<TemplateLoginRewardCalendarItemElements> day_template_{*this};
  TemplateLoader<ItemModalElements> modal_template_{*this};
  /// The tabs of the seven days (false) and of the month (true).
  RadioGroup<bool> tabs_{[this](bool is_month) { ToggleCalendarTabs(is_month); },
                         /*use_pressed_state=*/true};
  ItemModalElements* modal_ = nullptr;
  /// The button of the reward whose details are shown; null if none are.
  const IButton* modal_button_ = nullptr;
  int modal_seconds_left_ = 0;
  ViewClockTicker seconds_;
  Subscription touches_;
};

}  // namespace Vantor
