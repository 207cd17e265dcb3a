/*
 * Sets the fixed texts and buttons once on loading, then rebuilds the reward list whenever the
 * popup is shown. At most two cards appear, first the one for the login streak and then the one
 * for the month, both filled by `AddReward` from what `LoginRewards` finds.
 */
#include "screens/tasks/daily_login_rewards_popup_screen.h"

#include "core/logging/debug.h"
#include "player_meta/player_meta_utils.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

void DailyLoginRewardsPopupScreen::OnGameScreenLoaded() {
  const LoginRewardsElements& elements = GetElements();
  elements.GetTitleRewardLabel().SetText(GetText(StringId::DAILY_REWARD_POPUP_TITLE));
  elements.GetMapDescriptionLabel().SetText(GetText(StringId::DAILY_REWARD_POPUP_DESCRIPTION));
  SetUpButton(elements.GetBtnConfirmTemplate(), GetText(StringId::DONE), [this] { ClosePopup(); });
  elements.GetCalButton().OnClick = [this] {
    ClosePopup();
    SendClientEvent(EventId::LoginRewardsCalendarButtonClicked);
  };
}

void DailyLoginRewardsPopupScreen::OnVisibilityChanged() {
  if (!IsVisible()) return;
  // Filled each time, since the game can stay open for days.
  GetElements().GetHlgRewardsListBox().ClearItems(/*destroy=*/true);
  // The day is 0 before a streak begins, and then there is no weekly card.
  if (const int day = LoginRewards::GetDayOfStreak(); day > 0) {
    if (const auto reward = LoginRewards::GetWeekly(day)) {
      AddReward(*reward, day, LoginRewards::DAYS_IN_A_ROW);
    }
  }
  const int day = LoginRewards::GetDayOfMonth();
  // Without a live day this month, `GetDayOfMonth` gives the day before the first reward, such as
  // 4 for a start on day 5, which must not be shown as earned. Days beyond the last monthly reward
  // day get no card either.
  if (PlayerMetaUtils::GetPlayerLiveDaysThisMonth() > 0 && day <= LoginRewards::DAYS_OF_MONTH) {
    if (const auto reward = LoginRewards::GetMonthly(day)) {
      AddReward(*reward, day, LoginRewards::DAYS_OF_MONTH);
    }
  }
}

void DailyLoginRewardsPopupScreen::AddReward(const LoginRewards::Reward& reward, int day,
                                             int total_days) {
  auto& card = GetElements().GetHlgRewardsListBox().CreateItem(card_template_);
  card.GetCurrentDayLabel().SetText(GetText(StringId::DAILY_REWARD_POPUP_DAY_X, day));
  card.GetTotalDaysLabel().SetText(GetText(StringId::DAILY_REWARD_POPUP_TOTAL_DAYS, total_days));
  card.GetClaimedLabel().SetText(GetText(StringId::DAILY_REWARD_POPUP_CLAIMED));
  card.GetRewardItemCountLabel().SetText(StringFormatUtils::FormatAmount(reward.Amount));
  card.GetRewardItemLabel().SetText(GetText(reward.ItemUid));
  // Checked last, so a reward without a sprite still gets its card and texts.
  if (reward.AssetName.empty()) {
    return Debug::LogWarningFormat(
        "Unable to load image/text due to null {0} itemname, itemCount: {1}",
        total_days == LoginRewards::DAYS_OF_MONTH ? "monthly" : "weekly", reward.Amount);
  }
  UIUtils::SetSprite(reward.AssetName, card.GetRewardItemImage());
}

}  // namespace Vantor
