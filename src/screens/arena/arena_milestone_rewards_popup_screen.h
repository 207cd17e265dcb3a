/*
 * Declares the popup with the season's milestones and the tooltip that it keeps as a child screen.
 * The popup passes the tooltip one milestone at a time, and the tooltip holds its own copy while
 * it is shown.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "screens/base/popup_screen.h"
#include "screens/base/tooltip_screen.h"
#include "ui/bindings/milestone_reward_tooltip_elements.h"
#include "ui/bindings/pvp_milestone_reward_elements.h"
#include "ui/bindings/template_reward_elements.h"
#include "ui/widgets/arena_client_utils.h"

namespace Vantor {

/// All rewards of one milestone.
class MilestoneRewardTooltipScreen final
    : public TooltipBaseScreen<MilestoneRewardTooltipElements> {
 public:
  // `position` is in world space. The arguments are copied, so they need not outlive the call.
  void ShowRewards(const ArenaMilestone& milestone, std::string_view arena_event_id,
                   const Vector3& position);

 private:
  /// In seconds.
  static constexpr float TOOLTIP_LENGTH = 3;

  void SetupElements() override;

  TemplateLoader<TemplateRewardElements> reward_template_{*this};
  // Set by `ShowRewards` and read by `SetupElements`, together with the season's id below.
  ArenaMilestone milestone_;
  std::string arena_event_id_;
};

/// The five milestones of the current season, and the player's progress.
class ArenaMilestoneRewardsPopupScreen final : public PopupScreen<PvpMilestoneRewardElements> {
 private:
  void OnScreenOpened() override {}
  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;

  void Fill();
  // `milestones` must have exactly five entries, or no slot is changed.
  void PopulateRewards(const std::vector<ArenaMilestone>& milestones, int32_t wins,
                       std::string_view arena_event_id);
  void OnRewardButtonClicked(const IElement& button, const ArenaMilestone& milestone,
                             std::string_view arena_event_id) const;

  Ref<MilestoneRewardTooltipScreen> tooltip_ =
      AddChildScreen(CreateScreen<MilestoneRewardTooltipScreen>());
};

}  // namespace Vantor
