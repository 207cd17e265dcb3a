/*
 * A popup whose texts and buttons are set on loading and whose cards come from one template,
 * recreated on each showing, so references to a card must not be kept between showings.
 */
#pragma once

#include "screens/base/popup_screen.h"
#include "screens/tasks/login_rewards.h"
#include "ui/bindings/login_rewards_elements.h"
#include "ui/bindings/template_login_reward_elements.h"

namespace Vantor {

/// Shows today's login rewards.
class DailyLoginRewardsPopupScreen final : public PopupScreen<LoginRewardsElements> {
  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;
  int GetPopupSize() const override { return PopupScreenConstants::ANIM_VALUE_SIZE_LARGE; }
  void AddReward(const LoginRewards::Reward& reward, int day, int total_days);

  TemplateLoader<TemplateLoginRewardElements> card_template_{*this};
};

}  // namespace Vantor
