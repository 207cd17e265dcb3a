/*
 * Draws the player's wins as a progress bar and shows all rewards of a clicked milestone in a
 * brief tooltip. `Fill` reads the season and the wins, sets the bar and the texts, and hands the
 * milestones to `PopulateRewards`, which sets up one slot for each. A click goes through
 * `OnRewardButtonClicked` to the tooltip's `ShowRewards`, and from there to `SetupElements` by way
 * of the stored members.
 */
#include "screens/arena/arena_milestone_rewards_popup_screen.h"

#include <algorithm>

#include "core/logging/debug.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/player_model.h"
#include "player_model/rules/arena_rules.h"
#include "ui/widgets/fill_list.h"
#include "ui/widgets/item_client_utils.h"
#include "ui/widgets/string_format_utils.h"

namespace Vantor {

void MilestoneRewardTooltipScreen::ShowRewards(const ArenaMilestone& milestone,
                                               std::string_view arena_event_id,
                                               const Vector3& position) {
  // Stored before the tooltip is shown, because `SetupElements` takes no arguments and reads both
  // members.
  milestone_ = milestone;
  arena_event_id_ = arena_event_id;
  ShowTooltipScreen(TOOLTIP_LENGTH, position);
}

void MilestoneRewardTooltipScreen::SetupElements() {
  const MilestoneRewardTooltipElements& elements = GetElements();
  elements.GetRewardsLabel().SetText(GetText(StringId::MILESTONE_REWARDS_TOOLTIP_TITLE));
  elements.GetDecriptionLabel().SetVisible(false);
  // Counts along with the rows, since the callback receives no index. An item without a count gets
  // the amount 0: three items with the counts 10 and 20 are given 10, 20 and 0.
  size_t i = 0;
  FillList(elements.GetRewardsListBox(), reward_template_, milestone_.Items,
           [&](const TemplateRewardElements& reward, std::string_view item) {
             ItemClientUtils::SetItemSprites(
                 reward,
                 TarvoShared::ArenaUtils::ResolveFeaturedCharacterItemId(item, arena_event_id_));
             reward.GetRewardItemCountLabel().SetText(StringFormatUtils::FormatAmount(
                 i < milestone_.Counts.size() ? milestone_.Counts[i] : 0));
             i++;
           });
}

void ArenaMilestoneRewardsPopupScreen::OnGameScreenLoaded() {
  SetPopupTitle(GetText(StringId::MILESTONE_REWARDS));
  GetElements().GetWinsLabel().SetText(GetText(StringId::MILESTONE_WINS_TEXT));
  GetElements().GetDescriptionLabel().SetText(GetText(StringId::MILESTONE_REWARDS_DESCRIPTION));
  events_.OnClient(EventId::ArenaDataRefreshed, [this] {
    if (IsVisible()) Fill();
  });
}

void ArenaMilestoneRewardsPopupScreen::OnVisibilityChanged() {
  if (IsVisible()) return Fill();
  // The tooltip is a screen of its own, so it is hidden explicitly if the popup goes away before
  // its time is up.
  if (tooltip_ && tooltip_->IsOpen()) tooltip_->HideTooltipScreen();
}

void ArenaMilestoneRewardsPopupScreen::Fill() {
  const PvpMilestoneRewardElements& elements = GetElements();
  const auto event = PlayerMetaUtils::GetArenaEventDetails();
  if (!event) return;
  const int32_t wins = PlayerMetaUtils::GetPlayer()->Arena->EventWins;
  const std::vector<ArenaMilestone> milestones =
      ArenaClientUtils::GetEventMilestones(event->EventId);
  // With thresholds 5, 10, 20, 30 and 50 and 13 wins, `next` is the milestone for 20, `last` is 10
  // and `left` is 7. The list must be in rising order of `Wins`.
  const auto next = std::ranges::upper_bound(milestones, wins, {}, &ArenaMilestone::Wins);
  const bool is_complete = next == milestones.end();
  // Before the first milestone the count starts from 0. `last` is never above `wins`, and
  // `next->Wins` is always greater, so the division below has a positive divisor.
  const int32_t last = next == milestones.begin() ? 0 : std::prev(next)->Wins;
  const int32_t left = is_complete ? 0 : next->Wins - wins;

  // Each milestone takes an equal part of the bar, however many wins it needs.
  const float part =
      is_complete ? 0 : static_cast<float>(wins - last) / static_cast<float>(next->Wins - last);
  // With the same numbers, two milestones are passed and `part` is 3 / 10, so the bar fills to 2.3
  // / 5 = 0.46. When all five are reached it is (5 + 0) / 5 = 1. The check for an empty list
  // prevents a division by zero.
  elements.GetMtrProgressImage().SetFillAmount(
      milestones.empty() ? 0
                         : (static_cast<float>(next - milestones.begin()) + part) /
                               static_cast<float>(milestones.size()));
  // A single missing win has its own text, apart from the one for several.
  elements.GetPointsRemainingLabel().SetText(
      is_complete ? GetText(StringId::ALL_MILESTONES_COMPLETED)
                  : GetText(left == 1 ? StringId::MILESTONE_REWARD_LABEL
                                      : StringId::MILESTONE_REWARDS_LABEL,
                            left));
  elements.GetWinsTotalLabel().SetText(GetText(StringId::MILESTONE_WINS_FORMAT, wins));
  PopulateRewards(milestones, wins, event->EventId);
}

void ArenaMilestoneRewardsPopupScreen::PopulateRewards(
    const std::vector<ArenaMilestone>& milestones, int32_t wins, std::string_view arena_event_id) {
  const PvpMilestoneRewardElements& elements = GetElements();
  const std::pair<ITemplate<TemplateMilestoneElements>, ILabel&> slots[] = {
      {elements.GetMilestone1Template(), elements.GetWins1Label()},
      {elements.GetMilestone2Template(), elements.GetWins2Label()},
      {elements.GetMilestone3Template(), elements.GetWins3Label()},
      {elements.GetMilestone4Template(), elements.GetWins4Label()},
      {elements.GetMilestone5Template(), elements.GetWins5Label()}};
  // The layout has exactly five slots. Any other number of milestones is logged and leaves the
  // slots unchanged, although `Fill` has already updated the bar and the texts.
  if (milestones.size() != std::size(slots)) {
    return Debug::LogErrorFormat(
        "Number of rewards({0}) do not match number of milestone thresholds.", milestones.size());
  }
  for (size_t i = 0; i < milestones.size(); i++) {
    const ArenaMilestone& milestone = milestones[i];
    const TemplateMilestoneElements& slot = slots[i].first.GetInstance();
    // Reaching the threshold exactly is enough. The slot then shows its completion mark, and the
    // separate wins label is hidden.
    const bool is_reached = wins >= milestone.Wins;
    const std::string threshold = std::to_string(milestone.Wins);
    slot.GetPointsRemainingLabel().SetText(threshold);
    slot.GetMilestoneCompleteElement().SetVisible(is_reached);
    slots[i].second.SetText(threshold);
    slots[i].second.SetVisible(!is_reached);
    IButton& button = slot.GetMilestoneButton();
    // The handler runs after this call has ended, so it keeps its own copies of the milestone and
    // the season's id; the parameters are a reference and a view into the caller's data. The
    // button is held by reference and must outlive the handler. Each fill assigns a new handler in
    // place of the former one.
    button.OnClick = [this, &button, milestone, event = std::string(arena_event_id)] {
      OnRewardButtonClicked(button, milestone, event);
    };
    if (milestone.Items.empty()) Debug::LogWarning("ItemIdList has no items");
    if (milestone.Counts.empty()) Debug::LogWarning("ItemCountList has no items");
    // The click handler is already set, so the slot of an incomplete milestone still opens the
    // tooltip; just its picture and amount are not updated.
    if (milestone.Items.empty() || milestone.Counts.empty()) continue;
    // The slot previews the first item, while the tooltip lists them all.
    ItemClientUtils::SetItemSprites(slot.GetRewardDatatapeTemplate(), &slot.GetRewardImage(),
                                    TarvoShared::ArenaUtils::ResolveFeaturedCharacterItemId(
                                        milestone.Items.front(), arena_event_id));
    slot.GetItemAmountLabel().SetText(StringFormatUtils::FormatAmount(milestone.Counts.front()));
  }
}

void ArenaMilestoneRewardsPopupScreen::OnRewardButtonClicked(
    const IElement& button, const ArenaMilestone& milestone,
    std::string_view arena_event_id) const {
  // The position is read at the moment of the click, so the tooltip follows the button's present
  // place.
  tooltip_->ShowRewards(milestone, arena_event_id, button.GetWorldPosition());
}

}  // namespace Vantor
