/*
 * Fills one list with the month's rewards and two with those of the seven days, and shows one set
 * at a time by tab. Showing the screen rebuilds the lists, opens the month tab and starts the
 * ticker and touch observer that close the details. A single details element, created on loading,
 * is moved over the tapped reward; `modal_button_` tells whether and for which reward it is open.
 */
#include "screens/tasks/login_rewards_calendar_screen.h"

#include <algorithm>

#include "camera_input/input_manager.h"
#include "core/logging/debug.h"
#include "player_meta/player_meta_utils.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {
namespace {

// Indexed by `GetMonth() - 1`, so the order must stay that of the calendar.
constexpr std::string_view kMonths[] = {
    StringId::MONTH_JANUARY, StringId::MONTH_FEBRUARY, StringId::MONTH_MARCH,
    StringId::MONTH_APRIL,   StringId::MONTH_MAY,      StringId::MONTH_JUNE,
    StringId::MONTH_JULY,    StringId::MONTH_AUGUST,   StringId::MONTH_SEPTEMBER,
    StringId::MONTH_OCTOBER, StringId::MONTH_NOVEMBER, StringId::MONTH_DECEMBER};

}  // namespace

void LoginRewardsCalendarScreen::OnGameScreenLoaded() {
  const LoginRewardCalendarElements& elements = GetElements();
  elements.GetTitleElement().SetVisible(false);
  const TemplateTabElements& week = elements.GetBtnSevenDayTemplate().GetInstance();
  week.GetTabLabel().SetText(GetText(StringId::DAILY_REWARD_CALENDAR_WEEKLY_TITLE));
  const TemplateTabElements& month = elements.GetBtnMonthTemplate().GetInstance();
  tabs_.AddRadioButton(week.GetTabTemplateButton(), /*is_month=*/false);
  tabs_.AddRadioButton(month.GetTabTemplateButton(), /*is_month=*/true);
  // `HideModal` uses `modal_` without a null check, so this must run before the visibility first
  // changes.
  modal_ = &AddTemplateItem(modal_template_, elements.GetRootElement());
  modal_->GetRootElement().SetVisible(false);
}

void LoginRewardsCalendarScreen::OnVisibilityChanged() {
  // Done on hiding as well as on showing, so no ticker or observer outlasts the visible screen.
  // Closing the details first also clears `modal_button_` before `FillLists` destroys the button
  // it points to.
  HideModal();
  seconds_.Stop();
  touches_.End();
  if (!IsVisible()) return;
  FillLists();
  ToggleCalendarTabs(/*is_month=*/true);
  seconds_.Start([this](int seconds) {
    // The count goes on while no details are open, which changes nothing, as opening some sets it
    // anew. At one second per tick, details opened with 8 seconds close on the ninth tick.
    modal_seconds_left_ -= seconds;
    if (modal_seconds_left_ < 0) HideModal();
  });
  touches_ = Service::GetUserInput().RegisterObserver(this, InputLayer::UIElements);
}

void LoginRewardsCalendarScreen::FillLists() {
  const LoginRewardCalendarElements& elements = GetElements();
  elements.GetBtnMonthTemplate().GetInstance().GetTabLabel().SetText(
      GetText(StringId::DAILY_REWARD_CALENDAR_MONTHLY_TITLE,
              GetText(kMonths[LoginRewards::GetMonth() - 1])));
  for (IListBox* list : {&elements.GetRewardsMonthListBox(), &elements.GetRewardsDayListBox(),
                         &elements.GetRewardsDayBotListBox()}) {
    list->ClearItems(/*destroy=*/true);
  }
  for (int day = 1; day <= LoginRewards::DAYS_IN_A_ROW; day++) {
    if (const auto reward = LoginRewards::GetWeekly(day)) {
      // Days 1 to 4 go in one list and 5 to 7 in the other. With a streak day of 3, days 1 to 3
      // are collected.
      AddDay(day <= CONSECUTIVE_LOGIN_MAX_ROW_ITEMS ? elements.GetRewardsDayListBox()
                                                    : elements.GetRewardsDayBotListBox(),
             *reward, day,
             day <= LoginRewards::GetDayOfStreak() ? DayState::Collected : DayState::Ahead);
    }
  }
  for (int day = 1; day <= LoginRewards::DAYS_OF_MONTH; day++) {
    // For a start on day 5 with 3 live days, days 1 to 4 are missed, 5 to 7 collected and the rest
    // ahead. With no live day yet, `GetDayOfMonth` gives 4, so none is collected.
    const DayState state = day < PlayerMetaUtils::GetPlayerMonthRewardStartDay() ? DayState::Missed
                           : day <= LoginRewards::GetDayOfMonth() ? DayState::Collected
                                                                  : DayState::Ahead;
    if (const auto reward = LoginRewards::GetMonthly(day)) {
      AddDay(elements.GetRewardsMonthListBox(), *reward, day, state);
    }
  }
}

void LoginRewardsCalendarScreen::AddDay(IListBox& list, const LoginRewards::Reward& reward, int day,
                                        DayState state) {
  auto& item = list.CreateItem(day_template_);
  item.GetDayLabel().SetText(GetText(StringId::DAILY_REWARD_POPUP_DAY_X, day));
  item.GetAmountLabel().SetText(StringFormatUtils::FormatAmount(reward.Amount));
  item.GetHighlightElement().SetVisible(false);
  item.GetCollectedImage().SetVisible(state == DayState::Collected);
  item.GetMissedImage().SetVisible(state == DayState::Missed);
  IButton& button = item.GetRewardItemButton();
  // The reward is copied because the caller's value is gone by the time of the click.
  button.OnClick = [this, reward, &button] { ShowItemDetails(reward, button); };
  if (reward.AssetName.empty()) {
    return Debug::LogWarningFormat(
        "Unable to load sprite for item {0}{1}",
        &list == &GetElements().GetRewardsMonthListBox() ? "month" : "week", day);
  }
  UIUtils::SetSprite(reward.AssetName, item.GetRewardItemImage());
}

void LoginRewardsCalendarScreen::ToggleCalendarTabs(bool is_month) {
  HideModal();
  const LoginRewardCalendarElements& elements = GetElements();
  tabs_.ToggleButton(is_month);
  elements.GetRewardsMonthListBox().SetVisible(is_month);
  elements.GetRewardsDayListBox().SetVisible(!is_month);
  elements.GetRewardsDayBotListBox().SetVisible(!is_month);
  elements.GetDescriptionLabel().SetText(
      GetText(is_month ? StringId::DAILY_REWARD_CALENDAR_MONTHLY_DESCRIPTION
                       : StringId::DAILY_REWARD_CALENDAR_WEEKLY_DESCRIPTION));
  SendClientEvent(is_month ? EventId::LoginRewardsTabMonthSelected
                           : EventId::LoginRewardsTabWeekSelected);
}

void LoginRewardsCalendarScreen::ShowItemDetails(const LoginRewards::Reward& reward,
                                                 const IButton& button) {
  // A second tap on the same reward closes its details.
  if (modal_button_ == &button) return HideModal();
  modal_button_ = &button;
  modal_seconds_left_ = ITEM_MODAL_DISPLAY_COUNTDOWN_SECONDS;
  IElement& modal = modal_->GetRootElement();
  modal.SetVisible(true);
  modal_->GetNameLabel().SetText(GetText(reward.ItemUid));
  modal_->GetItemImage().SetVisible(!reward.AssetName.empty());
  if (reward.AssetName.empty()) {
    Debug::LogWarningFormat("Unable to load sprite/name for item {0}", reward.ItemUid);
  } else {
    UIUtils::SetSprite(reward.AssetName, modal_->GetItemImage());
  }

  // Places the details over the reward, but within the screen's width.
  Vector3 position = button.GetWorldPosition();
  const Vector3 middle = GetElements().GetRootElement().GetWorldPosition();
  // Half the width left beside the details: with a root 1000 wide and details 400 wide, X may be
  // at most 300 from the middle. `std::clamp` needs `room` to be at least 0, so the details must
  // not be wider than the root.
  const float room =
      (GetElements().GetRootElement().GetScaledSize().X - modal.GetScaledSize().X) / 2;
  position.X = std::clamp(position.X, middle.X - room, middle.X + room);
  position.Y += button.GetScaledSize().Y / 4;
  modal.SetWorldPosition(position);
}

void LoginRewardsCalendarScreen::HideModal() {
  modal_button_ = nullptr;
  modal_->GetRootElement().SetVisible(false);
}

EatResponse LoginRewardsCalendarScreen::OnRelease(const TouchInfo&) {
  // With 8 seconds at the start and 2 of grace, a release closes the details only once 6 or fewer
  // are left. The touch is reported as not eaten either way.
  if (modal_button_ &&
      modal_seconds_left_ <= ITEM_MODAL_DISPLAY_COUNTDOWN_SECONDS - SECONDS_BEFORE_TAPS_CLOSE) {
    HideModal();
  }
  return EatResponse::NotEaten;
}

}  // namespace Vantor
