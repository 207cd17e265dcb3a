/*
 * Shows one place in a team, either as an empty button or as a hero's figure with role, fatigue
 * and heal button. Setup stores the uid and switches the elements to match, but loads no model;
 * the owner calls UpdateCharacterAsset afterwards, once the lighting is there. Clicks go straight
 * from the buttons to the owner's callbacks. Swipes are worked out here: OnPress records where a
 * touch on the hero began, and OnRelease compares that with where it ended.
 */
#include "screens/campaign/team_member_slot.h"

#include <cmath>
#include <utility>

#include "camera_input/input_manager.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "core/host/service.h"
#include "game/game_service.h"
#include "platform/ui/event_system.h"
#include "player_meta/player_meta_utils.h"
#include "screens/base/game_screen.h"
#include "ui/widgets/character_role_utils.h"
#include "ui/widgets/ui_vfx_manager.h"

namespace Vantor {

TeamMemberSlot::TeamMemberSlot(int index, GameScreenBase& screen,
                               TemplateCharacterTeamMemberElements& elements,
                               std::string_view heal_context, Callbacks callbacks)
    : index_(index),
      screen_(screen),
      elements_(elements),
      callbacks_(std::move(callbacks)),
      reward_readiness_(nullptr,
                        elements.GetBtnHealTemplate().GetInstance().GetPrimaryIconLargeButton(),
                        elements.GetBtnHealTemplate().GetInstance().GetBtnLabel(),
                        elements.GetBtnHealTemplate().GetInstance().GetIconImage()),
      figure_({}, "GEOMCTRL_FOV_TEAMMEMBERSLOT", /*allow_manipulation=*/false) {
  // The screen loads the lighting.
  figure_.Initialize(elements.GetMemberImage(), /*require_lighting=*/false);
  figure_.Hide();
  reward_readiness_.SetContext(heal_context);
  elements.GetSlotNumberLabel().SetText(std::to_string(index + 1));
  // Setup shows one of these two buttons at a time, so both can report OnSelected. The hero's
  // button does so on the press, before a swipe can be recognized.
  elements.GetBtnSlotButton().OnClick = callbacks_.OnSelected;
  elements.GetMemberButton().OnPress = callbacks_.OnSelected;
  IButton& remove = elements.GetBtnRemoveTemplate().GetInstance().GetCloseButton();
  remove.OnClick = callbacks_.OnRemoved;

  MappedElements& for_scripts = elements.GetMappedElements();
  for_scripts.AddScriptableElement("removeButton", &remove);
  for_scripts.AddScriptableElement(
      "vitagelButton", &elements.GetBtnHealTemplate().GetInstance().GetPrimaryIconLargeButton());
  // touches_ is the last member, so it is destroyed before press_ and callbacks_, which the touch
  // methods use.
  touches_ = Service::GetUserInput().RegisterObserver(static_cast<IInputObserver*>(this),
                                                      InputLayer::UIElements);
  // The uid is empty already, so Setup skips its own Hide here; that is why the figure is hidden
  // above.
  Setup("");
}

void TeamMemberSlot::Setup(std::string character_uid) {
  // The old model must not stand in for the new hero until UpdateCharacterAsset runs. Setting the
  // same uid again leaves the figure in view.
  if (character_uid != character_uid_) figure_.Hide();
  character_uid_ = std::move(character_uid);
  const bool is_filled = !character_uid_.empty();
  elements_.GetBtnSlotButton().SetVisible(!is_filled);
  elements_.GetMemberButton().SetVisible(is_filled);
  // The remove button depends on the uid as well as on the permission, so the stored permission is
  // applied again.
  ToggleAllowRemove(allow_remove_);
  UpdateHealState();
  // A swipe that began on the previous hero must not move the new one.
  press_.reset();
  if (!is_filled) return;
  CharacterRoleUtils::Setup(
      Service::GetContentDatabase().GetString(character_uid_, CharactersColumnId::Role, ""),
      nullptr, &elements_.GetMemberClassImage());
}

void TeamMemberSlot::UpdateCharacterAsset() {
  if (character_uid_.empty()) return;
  figure_.Show(character_uid_, /*is_idle=*/true);
  // Without a default rotation, the rotations in the content are ignored, too.
  if (!default_rotation_) return;
  const auto rotations = Service::GetContentDatabase().GetFloatArray(
      character_uid_, CharactersColumnId::UiSlotRotations);
  const auto slot = static_cast<size_t>(index_);
  // With rotations {10, 20}, slot 1 turns to 20, while slot 2 has no entry and gets the default.
  figure_.Rotate(slot < rotations.size() ? rotations[slot] : *default_rotation_);
}

// An empty slot and a hero who isn't unlocked both give null, which counts as not tired and hides
// the heal button.
void TeamMemberSlot::UpdateHealState() {
  // At the end of the game, the slots are emptied when the account no longer exists.
  const auto character = character_uid_.empty()
                             ? nullptr
                             : PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_);
  const bool is_tired = character && !PlayerMetaUtils::IsCharacterRewardEligible(character.get());
  elements_.GetBtnHealTemplate().SetVisible(is_tired);
  ShowFatigue(is_tired);
  reward_readiness_.Update(character.get());
}

// The effect is added or removed just when its presence differs from `is_tired`, so repeated
// updates don't pile up effects.
void TeamMemberSlot::ShowFatigue(bool is_tired) const {
  elements_.GetMemberFatiguedImage().SetVisible(is_tired);
  const auto& effects = GameService::Get().UIVfxManager;
  // `effects` is null at the end of the game.
  if (!effects || effects->HasVfxOnElement(screen_, GetElement()) == is_tired) return;
  if (is_tired) {
    effects->AddVfxElement(screen_, "vfx_ui_character_select_fatigue_01", GetElement(),
                           {.ScaleToScreenSize = true});
  } else {
    effects->RemoveVfxOnElement(screen_, GetElement());
  }
}

// Keeps the permission for later Setup calls. An empty slot shows no remove button even if removal
// is allowed.
void TeamMemberSlot::ToggleAllowRemove(bool can_remove) {
  allow_remove_ = can_remove;
  elements_.GetBtnRemoveTemplate().SetVisible(can_remove && !character_uid_.empty());
}

EatResponse TeamMemberSlot::OnPress(const TouchInfo& touch) {
  // Buttons handle each touch first, so the pressed button has already been selected.
  const Ref<EventSystem> system = EventSystem::GetCurrent();
  if (system && system->GetSelectedObject() == elements_.GetMemberButton().GetSceneObject()) {
    press_ = {touch.Id, touch.Position.X};
  }
  return EatResponse::NotEaten;
}

// A swipe counts from half the slot's width: at 200 pixels, a release 100 to the right gives 1,
// 120 to the left gives -1, and 99 does nothing.
EatResponse TeamMemberSlot::OnRelease(const TouchInfo& touch) {
  if (!press_ || press_->Id != touch.Id) return EatResponse::NotEaten;
  const float way = touch.Position.X - press_->Start;
  // `way` is computed first, as this destroys the recorded start.
  press_.reset();
  // Called last, since it may change this slot's hero.
  if (std::abs(way) >= GetElement().GetPixelWidth() / 2) callbacks_.OnSwapped(way > 0 ? 1 : -1);
  return EatResponse::NotEaten;
}

}  // namespace Vantor
