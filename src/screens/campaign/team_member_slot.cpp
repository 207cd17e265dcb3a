#include "screens/campaign/team_member_slot.h"

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "core/host/service.h"
#include "player_meta/player_meta_utils.h"
#include "ui/widgets/character_role_utils.h"

namespace Vantor {

TeamMemberSlot::TeamMemberSlot(int index, TemplateCharacterTeamMemberElements& elements,
                               std::string_view heal_context,
                               const std::function<void()>& on_selected,
                               std::function<void()> on_removed)
    : elements_(elements),
      reward_readiness_(nullptr,
                        elements.GetBtnHealTemplate().GetInstance().GetPrimaryIconLargeButton(),
                        elements.GetBtnHealTemplate().GetInstance().GetBtnLabel(),
                        elements.GetBtnHealTemplate().GetInstance().GetIconImage()),
      figure_({}, "GEOMCTRL_FOV_TEAMMEMBERSLOT", /*allow_manipulation=*/false) {
  // The light is that of its screen.
  figure_.Initialize(elements.GetMemberImage(), /*require_lighting=*/false);
  figure_.Hide();
  reward_readiness_.SetContext(heal_context);
  elements.GetSlotNumberLabel().SetText(std::to_string(index + 1));
  elements.GetBtnSlotButton().OnClick = on_selected;
  elements.GetMemberButton().OnClick = on_selected;
  IButton& remove = elements.GetBtnRemoveTemplate().GetInstance().GetCloseButton();
  remove.OnClick = std::move(on_removed);

  MappedElements& for_scripts = elements.GetMappedElements();
  for_scripts.AddScriptableElement("removeButton", &remove);
  for_scripts.AddScriptableElement(
      "vitagelButton", &elements.GetBtnHealTemplate().GetInstance().GetPrimaryIconLargeButton());
  Setup("");
}

void TeamMemberSlot::Setup(std::string character_uid) {
  if (character_uid != character_uid_) figure_.Hide();
  character_uid_ = std::move(character_uid);
  const bool is_filled = !character_uid_.empty();
  elements_.GetBtnSlotButton().SetVisible(!is_filled);
  elements_.GetMemberButton().SetVisible(is_filled);
  ToggleAllowRemove(allow_remove_);
  UpdateHealState();
  if (!is_filled) return;
  CharacterRoleUtils::Setup(
      Service::GetContentDatabase().GetString(character_uid_, CharactersColumnId::Role, ""),
      nullptr, &elements_.GetMemberClassImage());
}

void TeamMemberSlot::UpdateCharacterAsset() {
  if (!character_uid_.empty()) figure_.Show(character_uid_, /*is_idle=*/true);
}

void TeamMemberSlot::UpdateHealState() {
  const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_);
  elements_.GetBtnHealTemplate().SetVisible(
      character && !PlayerMetaUtils::IsCharacterRewardEligible(character.get()));
  reward_readiness_.Update(character.get());
}

void TeamMemberSlot::ToggleAllowRemove(bool can_remove) {
  allow_remove_ = can_remove;
  elements_.GetBtnRemoveTemplate().SetVisible(can_remove && !character_uid_.empty());
}

}  // namespace Vantor
