/*
 * Ties a character's tiredness to an image and a healing button with a price. `Update` remembers
 * the uid and refreshes both; a click finds the character by that uid and passes the price and the
 * healing to `PayOrConvert`. After the healing, `Update` runs again with the record looked up
 * anew, and then the owner's callback is called.
 */
#include "screens/campaign/character_reward_readiness_wrapper.h"

#include <utility>

#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/rules/rest_rules.h"
#include "screens/shop/not_enough_currency_popup.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

CharacterRewardReadinessWrapper::CharacterRewardReadinessWrapper(ISpriteImage* image,
                                                                 IButton& button, ILabel& label,
                                                                 ISpriteImage& icon,
                                                                 std::function<void()> on_heal)
    : image_(image), button_(&button), label_(&label), icon_(&icon), on_heal_(std::move(on_heal)) {
  button.OnClick = lifetime_.Bind([this] { OnButtonClicked(); });
}

void CharacterRewardReadinessWrapper::Update(const TarvoShared::CharacterData* character) {
  RefreshImage(character);
  if (!character) return;
  character_uid_ = character->Uid.value_or("");
  const bool is_tired = !PlayerMetaUtils::IsCharacterRewardEligible(character);
  button_->SetVisible(is_tired);
  if (!is_tired) return;
  const int32_t cost = TarvoShared::GetCharacterHealCost(*character);
  UIUtils::UpdateCostLabelColor(
      *button_, *label_,
      TarvoShared::ConstantUtils::Get(TarvoShared::GameConstants::ENERGY_CURRENCY), cost);
  UIUtils::SetSprite("IconVitagel", *icon_);
  label_->SetText(std::to_string(cost));
}

void CharacterRewardReadinessWrapper::RefreshImage(bool is_reward_eligible) const {
  if (!image_) return;
  // The opposite trigger is reset first, since one that the animator has not used yet could still
  // fire and undo this change.
  image_->ResetAnimatorTrigger(is_reward_eligible ? "Show" : "Hide");
  image_->SetAnimatorTrigger(is_reward_eligible ? "Hide" : "Show");
}

void CharacterRewardReadinessWrapper::RefreshImage(
    const TarvoShared::CharacterData* character) const {
  // The argument is a `bool`, so this calls the other overload and not itself. Null gives true,
  // which sends "Hide".
  RefreshImage(!character || PlayerMetaUtils::IsCharacterRewardEligible(character));
}

void CharacterRewardReadinessWrapper::OnButtonClicked() {
  const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_);
  if (!character) return;
  // The price is worked out from the current record, not read from the label, which still shows
  // that of the last `Update`.
  NotEnoughCurrencyPopupScreen::PayOrConvert(
      {.Currency = std::string(
           TarvoShared::ConstantUtils::Get(TarvoShared::GameConstants::ENERGY_CURRENCY)),
       .Amount = TarvoShared::GetCharacterHealCost(*character),
       .Act = [self = Ref(this)] {
         // The action may run when this wrapper is already gone; then nothing is healed.
         if (self) self->HealCharacter();
       }});
}

void CharacterRewardReadinessWrapper::HealCharacter() {
  PlayerMetaUtils::HealCharacter(character_uid_, heal_context_);
  // The button stays if the healing was refused.
  Update(PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_).get());
  // A copy, since the callback may destroy this.
  if (const auto on_heal = on_heal_) on_heal();
}

}  // namespace Vantor
