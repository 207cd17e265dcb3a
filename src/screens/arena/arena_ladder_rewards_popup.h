#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "screens/base/popup_screen.h"
#include "ui/bindings/pvp_rank_rewards_elements.h"
#include "ui/bindings/template_pvp_reward_list_item_elements.h"
#include "ui/bindings/template_reward_h_desc_elements.h"

namespace Vantor {

/// The rewards of each rank in the present season, for a player of this level.
class ArenaLadderRewardsPopup final : public PopupScreen<PvpRankRewardsElements> {
 public:
  /// `on_back`: what its back button leads to. `current_tier`: the player's row of `EventRewards`,
  /// which is marked; empty for none.
  void Setup(std::function<void()> on_back, std::string_view current_tier);

 private:
  void OnScreenOpened() override {}
  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;

  TemplateLoader<TemplateRewardHDescElements> reward_template_{*this};
  TemplateLoader<TemplatePvpRewardListItemElements> tier_template_{*this};
  std::function<void()> on_back_;
  std::string current_tier_;
};

}  // namespace Vantor
