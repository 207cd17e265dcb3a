#include "screens/campaign/team_member_slot.h"

#include <algorithm>

#include "battle/character_utils.h"
#include "camera_input/camera_manager.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "core/host/service.h"
#include "game/game_service.h"
#include "game/game_utils.h"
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
                        elements.GetBtnHealTemplate().GetInstance().GetIconImage()) {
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
  if (character_uid != character_uid_) geometry_control_.reset();
  character_uid_ = std::move(character_uid);
  const bool is_filled = !character_uid_.empty();
  elements_.GetBtnSlotButton().SetVisible(!is_filled);
  elements_.GetMemberButton().SetVisible(is_filled);
  elements_.GetMemberImage().SetVisible(geometry_control_.has_value());
  ToggleAllowRemove(allow_remove_);
  UpdateHealState();
  if (!is_filled) return;
  CharacterRoleUtils::Setup(
      Service::GetContentDatabase().GetString(character_uid_, CharactersColumnId::Role, ""),
      nullptr, &elements_.GetMemberClassImage());
}

void TeamMemberSlot::UpdateCharacterAsset() {
  if (character_uid_.empty() || geometry_control_) return;
  constexpr int kCameraDepth = 1;
  constexpr int kCameraLayer = 10;
  elements_.GetMemberImage().SetVisible(true);
  geometry_control_.emplace(elements_.GetMemberImage(), kCameraDepth, kCameraLayer,
                            GameUtils::GetGameConstantAsFloat("GEOMCTRL_FOV_TEAMMEMBERSLOT"),
                            GameService::Get().CameraManager->Locator);

  const auto [assets, locators] = CharacterUtils::GetAttachmentsAssetsUI(character_uid_);
  std::vector<GeometryControl::Attachment> attachments;
  for (size_t i = 0; i < std::min(assets.size(), locators.size()); i++) {
    attachments.push_back({std::string(assets[i]), std::string(locators[i])});
  }
  geometry_control_->SetEnabled(true);
  geometry_control_->SetAsset(CharacterUtils::GetAssetName(character_uid_),
                              CharacterUtils::GetAnimationNameForUI(character_uid_), attachments,
                              {});
  geometry_control_->SetAnimatorBool("IdleOnly", true);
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
