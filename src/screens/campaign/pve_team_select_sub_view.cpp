/*
 * Adds a mission's rules to the general team selection: which roles are recommended, which tags
 * are required and how strong a hero must be. `SetMission` has to come first, since the filter
 * icons, the look of the cards and the checks all look up their data by `mission_uid_`. The base
 * class runs the grid and the slot and calls the overrides here for each decision about a hero.
 * Showing and hiding also drive the slide animation and the close and choose buttons on the
 * mission screen.
 */
#include "screens/campaign/pve_team_select_sub_view.h"

#include <algorithm>
#include <array>
#include <utility>

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/missions_sheets.h"
#include "core/collections/tuples.h"
#include "platform/text/text.h"
#include "player_meta/campaign_utils.h"
#include "player_meta/player_meta_utils.h"
#include "ui/bindings/template_character_card_elements.h"
#include "ui/widgets/character_card_wrapper.h"
#include "ui/widgets/character_role_utils.h"
#include "ui/widgets/ui_colors.h"

namespace Vantor {

// A single slot is passed on, so the team has one hero. The elements are read and kept by
// reference, so the screen must be loaded already and must outlive this panel.
PveTeamSelectSubView::PveTeamSelectSubView(GameScreen<MissionDetailsElements>& screen,
                                           const RoleTemplate& role_template,
                                           std::function<void()> on_selection_changed)
    : TeamSelectSubView(
          screen,
          {.Grid = screen.GetElements().GetCharSelectListBox(),
           .Slots = std::array{&screen.GetElements().GetTeam1Template().GetInstance()},
           .Root = screen.GetElements().GetUiElement(),
           .Skrim = screen.GetElements().GetSkrimImage()},
          {.Healing = TeamMemberSlot::CONTEXT_PVE,
           .Capture = ProfilerContextId::CharSelectPve,
           .FrameRate = KpiId::FpsUiCharSelectPveLogObject},
          std::move(on_selection_changed)),
      elements_(screen.GetElements()),
      role_template_(role_template) {
  const Lang& lang = Service::GetLang();
  elements_.GetInstructionLabel().SetText(lang.Get(StringId::MISSION_TEAM_SELECT_INSTRUCTIONS));
  elements_.GetFilterLabel().SetText(lang.Get(StringId::MISSION_TEAM_SELECT_RECOMMENDED));
  // The button belongs to the screen, while the handler captures this panel. `lifetime_` ties the
  // handler to the panel, so that a tap can't reach one that has been destroyed.
  elements_.GetBtnCloseTemplate().GetInstance().GetBackButton().OnClick = lifetime_.Bind([this] {
    OnHideSelection();
    SendClientEvent(EventId::TeamSelectCloseButtonClicked);
  });
}

void PveTeamSelectSubView::SetMission(std::string_view mission_uid,
                                      std::span<const std::string> pre_selected) {
  // The uid must be stored before the two refreshes, which read it to choose the icons and to
  // colour the cards.
  mission_uid_ = mission_uid;
  UpdateFilterGrid();
  RefreshCharacterCards();
  // Switching between Normal and Hard thus keeps the player's choice. The hero isn't tested
  // against the new mission here; `CheckIfSelectionIsValid` does that.
  if (!GetSelectedCharacters().empty()) return;
  for (const std::string& uid : pre_selected) AddTeamMember(uid);
}

void PveTeamSelectSubView::UpdateFilterGrid() const {
  IListBox& list = elements_.GetFilterBtnsListBox();
  list.ClearItems(/*destroy=*/true);
  for (const std::string_view written : GetRecommendedRoles()) {
    // The content may write roles in mixed case, so they are lowered before the check and the icon
    // lookup. An unknown role is skipped and leaves no empty icon.
    const std::string role = Text::ToLower(written);
    if (!CharacterRoleUtils::IsValidRole(role)) continue;
    CharacterRoleUtils::Setup(role, nullptr, &list.CreateItem(role_template_).GetIconImage());
  }
}

void PveTeamSelectSubView::OnShowSelection() {
  is_grid_shown_ = true;
  // Shown only now, since Escape presses the button that appeared last.
  elements_.GetBtnCloseTemplate().SetVisible(true);
  // An animator trigger stays set until a transition uses it up. A leftover "HideTeamSelect" could
  // close the panel again right after it opens.
  elements_.GetUiElement().ResetAnimatorTrigger("HideTeamSelect");
  elements_.GetUiElement().SetAnimatorTrigger("ShowTeamSelect");
  TeamSelectSubView::OnShowSelection();
  // The selection that this button opens is already open.
  elements_.GetBtnChooseTemplate().SetVisible(false);
}

void PveTeamSelectSubView::OnHideSelection() {
  // Only an open grid slides out. It may still be open from the last visit.
  if (std::exchange(is_grid_shown_, false)) {
    elements_.GetUiElement().SetAnimatorTrigger("HideTeamSelect");
  }
  elements_.GetBtnCloseTemplate().SetVisible(false);
  TeamSelectSubView::OnHideSelection();
  // The choose button returns only if no hero was picked. Otherwise the play button takes its
  // place.
  elements_.GetBtnChooseTemplate().SetVisible(GetSelectedCharacters().empty());
}

void PveTeamSelectSubView::RefreshCharacterCard(const Card& card, const std::string& uid) {
  // The base class fills in the card first, and the mission's colour and restrictions are then
  // applied on top. In the opposite order the base class could overwrite them.
  TeamSelectSubView::RefreshCharacterCard(card, uid);
  card.GetPowerLabel().SetColor(IsStrongEnough(uid) ? UIUtils::DEFAULT_POWER_COLOR
                                                    : UIUtils::NOT_ENOUGH_POWER_COLOR);
  CharacterCardWrapper::SetCardStateBasedOnRestrictions(
      card, uid, CampaignUtils::GetTagRestrictionsForMission(mission_uid_));
}

bool PveTeamSelectSubView::CanSelectCharacter(const std::string& uid,
                                              std::string_view& error_message) {
  // Returns false so that callers can return its result directly. It also sends an event, so
  // `CanSelectCharacter` is not a silent query: each refusal is reported.
  const auto refuse = [&](std::string reason, std::string_view message_id) {
    SendClientEvent(EventId::MissionPlayDenied, Boxed(std::move(reason)));
    error_message = message_id;
    return false;
  };
  // The first failed test decides the reason. A hero who has the wrong tag and too little power is
  // refused with "wrong_trait", and the power isn't looked at. `error_message` receives a text id,
  // and is left untouched if the hero is accepted.
  if (!CharacterCardWrapper::IsTagRequirementMet(
          uid, CampaignUtils::GetTagRestrictionsForMission(mission_uid_))) {
    return refuse("wrong_trait", StringId::MISSION_TEAM_SELECT_REQUIRED_TRAIT);
  }
  if (CharacterCardWrapper::IsDisabled(uid)) {
    return refuse("select_disabled", StringId::MISSION_TEAM_SELECT_DISABLED);
  }
  return IsStrongEnough(uid) ||
         refuse("required_power", StringId::MISSION_TEAM_SELECT_NOT_ENOUGH_POWER);
}

bool PveTeamSelectSubView::CheckIfSelectionIsValid() {
  const std::vector<std::string> team = GetSelectedCharacters();
  // `all_of` is true for an empty team, hence the separate test. It stops at the first hero who
  // fails, so one attempt gives at most one reason.
  return !team.empty() &&
         std::ranges::all_of(team, [this](const auto& uid) { return CheckCharacter(uid); });
}

bool PveTeamSelectSubView::IsCharacterRecommended(const std::string& uid) const {
  const auto roles = GetRecommendedRoles();
  const auto role = Service::GetContentDatabase().GetString(uid, CharactersColumnId::Role, "");
  // The comparison is exact, so letter case counts here, unlike in the filter icons. A character
  // without a role gets an empty string, which matches no named role.
  return std::ranges::find(roles, role) != roles.end();
}

// Used for both the colour of the power label and the refusal, so a card marked as too weak is
// also one that can't be selected.
bool PveTeamSelectSubView::IsStrongEnough(std::string_view uid) const {
  return PlayerMetaUtils::IsMissionPowerRequirementMet(
      mission_uid_, PlayerMetaUtils::GetTotalMissionCharacterPower(uid));
}

// The result is a view that owns nothing, and it follows the current `mission_uid_`. Fetch it
// again after `SetMission` instead of storing it.
std::span<const std::string_view> PveTeamSelectSubView::GetRecommendedRoles() const {
  return Service::GetContentDatabase().GetStringArray(mission_uid_,
                                                      StoryMissionsColumnId::SuggestedRole);
}

}  // namespace Vantor
