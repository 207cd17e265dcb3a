/*
 * Fits the shared selection of a team to the arena: it hands the base class the lobby's grid, the
 * three slots and the contexts for healing and measurements. On top of that it shows and hides the
 * grid, turns the slots by configured angles and refuses disabled heroes.
 */
#include "screens/arena/pvp_team_select_sub_view.h"

#include <array>

#include "game/game_utils.h"
#include "platform/math/numbers.h"
#include "shared_support/texts.h"
#include "ui/widgets/character_card_wrapper.h"

namespace Vantor {

PvpTeamSelectSubView::PvpTeamSelectSubView(GameScreen<PvpLobbyElements>& screen,
                                           std::function<void()> on_selection_show_requested,
                                           std::function<void()> on_selection_changed)
    : TeamSelectSubView(
          screen,
          {.Grid = screen.GetElements().GetCharSelectListBox(),
           .Slots = std::array{&screen.GetElements().GetTeam1Template().GetInstance(),
                               &screen.GetElements().GetTeam2Template().GetInstance(),
                               &screen.GetElements().GetTeam3Template().GetInstance()},
           .Root = screen.GetElements().GetUiElement(),
           .Skrim = screen.GetElements().GetSkrimImage()},
          {.Healing = TeamMemberSlot::CONTEXT_PVP,
           .Capture = ProfilerContextId::CharSelectPvp,
           .FrameRate = KpiId::FpsUiCharSelectPvpLogObject},
          std::move(on_selection_changed)),
      elements_(screen.GetElements()),
      on_selection_show_requested_(std::move(on_selection_show_requested)) {
  // The constant lists degrees separated by commas, in the order of the slots. "10,-5", for
  // example, would turn the first slot by 10 and the second by -5, and leave the third at 0.
  const std::vector<std::string> rotations = Portway::StringUtils::Split(
      GameUtils::GetGameConstantAsString("ARENA_DEFAULT_SLOT_ROTATIONS"), ",");
  for (size_t i = 0; i < GetTeamMemberSlots().size(); i++) {
    float degrees = 0;
    // A missing or invalid number counts as 0.
    if (i < rotations.size()) Numbers::ParseFloat(rotations[i], degrees);
    GetTeamMemberSlots()[i]->SetDefaultRotation(degrees);
  }
}

void PvpTeamSelectSubView::OnShowSelection() {
  elements_.GetCharSelectListBox().SetVisible(true);
  TeamSelectSubView::OnShowSelection();
}

void PvpTeamSelectSubView::OnHideSelection() {
  elements_.GetCharSelectListBox().SetVisible(false);
  TeamSelectSubView::OnHideSelection();
}

// The message is written only when the hero is refused, so the caller mustn't rely on it after a
// result of true.
bool PvpTeamSelectSubView::CanSelectCharacter(const std::string& uid,
                                              std::string_view& error_message) {
  if (!CharacterCardWrapper::IsDisabled(uid)) return true;
  error_message = StringId::MISSION_TEAM_SELECT_DISABLED;
  return false;
}

}  // namespace Vantor
