#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "screens/base/popup_screen.h"
#include "ui/bindings/pvp_rank_rewards_elements.h"
#include "ui/bindings/template_pvp_reward_list_item_elements.h"
#include "ui/bindings/template_reward_h_desc_elements.h"

namespace Vantor {

/// The current season's rewards for each rank, at the player's level.
class ArenaLadderRewardsPopup final : public PopupScreen<PvpRankRewardsElements> {
 public:
  /// The row of `EventRewards` for `rank` and the player's level; empty if `rank` is 0.
  static std::string_view GetTier(std::string_view event, int32_t rank);

  /// Called after the back button has closed the popup.
  std::function<void()> OnBack;

 private:
  void OnScreenOpened() override {}
  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;

  TemplateLoader<TemplateRewardHDescElements> reward_template_{*this};
  TemplateLoader<TemplatePvpRewardListItemElements> tier_template_{*this};
};

}  // namespace Vantor
