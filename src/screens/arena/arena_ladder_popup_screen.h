#pragma once

#include <cstdint>
#include <string_view>

#include "player_meta/arena_data_manager.h"
#include "screens/arena/arena_ladder_rewards_popup.h"
#include "screens/base/popup_screen.h"
#include "ui/bindings/pvp_ladder_elements.h"
#include "ui/bindings/template_pvp_ladder_list_item_elements.h"
#include "ui/bindings/template_reward_elements.h"
#include "ui/widgets/radio_group.h"

namespace Vantor {

/// The ladders of the present and the last season, with their rewards.
class ArenaLadderPopupScreen final : public PopupScreen<PvpLadderElements> {
 private:
  enum class Week { Last, Current };

  void OnScreenOpened() override {}
  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;

  /// Shows the ladder and the rewards of `week_`.
  void Fill();
  /// Returns the player's rank; 0 if he is not in the list.
  int32_t PopulateLeaderboard(IListBox& list, const ArenaDataManager::Leaderboard& players) const;
  /// `rank`: the player's rank in the season `event`; 0 if he has none.
  void ShowRewards(std::string_view event, int32_t rank) const;

  TemplateLoader<TemplateRewardElements> reward_template_{*this};
  TemplateLoader<TemplatePvpLadderListItemElements> entry_template_{*this};
  Ref<ArenaLadderRewardsPopup> rewards_popup_ =
      AddChildScreen(CreateScreen<ArenaLadderRewardsPopup>());
  RadioGroup<Week> weeks_{[this](Week week) {
                            week_ = week;
                            Fill();
                          },
                          /*use_pressed_state=*/true};
  Week week_ = Week::Current;
};

}  // namespace Vantor
