#include "screens/characters/character_use_xp_popup_screen.h"

#include <algorithm>
#include <utility>

#include "analytics/analytics.h"
#include "core/logging/debug.h"
#include "player_meta/character_data_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/model/character_data.h"
#include "ui/widgets/item_client_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

namespace Keys = TarvoShared::GameConstants;
using TarvoShared::ConstantUtils::Get;

void CharacterUseXpPopupScreen::OnGameScreenLoaded() {
  const CharacterUpgradeElements& elements = GetElements();
  SetUpButton(elements.GetConfirmTemplate(), GetText(StringId::USE),
              [this] { OnConfirmButtonClicked(); });
  quantity_.emplace(elements, [this] { OnQuantityChanged(); });
  Hide({&elements.GetCharacterPowerBotElement(), &elements.GetConfirmIconImage(),
        &elements.GetInventoryIconElement(), &elements.GetShardProgressElement(),
        &elements.GetTierProgressElement(), &elements.GetRankDeltaElement(),
        &elements.GetCardEmptyRightTemplate().GetInstance().GetCharRankElement()});
}

void CharacterUseXpPopupScreen::Setup(std::string character_uid) {
  character_uid_ = std::move(character_uid);
  const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_);
  if (!character) {
    return Debug::LogWarningFormat(
        "Unable to initialize use xp popup: Player doesn't have character data for {0}",
        character_uid_);
  }
  const int next_level = character->Level + 1;
  SetPopupTitle(GetText(StringId::LEVEL_UP_HERO, next_level));
  available_ = PlayerMetaUtils::GetXpItemAmountOwned();
  current_xp_ = character->Xp;
  next_level_xp_ = CharacterDataUtils::GetNextLevelXp(*character);
  if (next_level_xp_ < 0) {
    quantity_->SetMaximum(0);
    return Debug::LogWarningFormat("Cannot find level id for {0}", next_level);
  }

  const CharacterUpgradeElements& elements = GetElements();
  const std::string_view icon = ItemClientUtils::GetItemIcon(Get(Keys::XP_CURRENCY));
  UIUtils::SetSprite(icon, elements.GetIconcostImage());
  UIUtils::SetSprite(icon, elements.GetInventoryIconSpriteImage());
  ShowCharacterCard(character_uid_);
  elements.GetMtrLevelProgressImage().SetFillAmount(UIUtils::GetShare(current_xp_, next_level_xp_));
  elements.GetLevelLabel().SetText(GetText(StringId::LEVEL_FORMAT, character->Level));
  ShowGain(elements.GetCharacterLevelDeltaLabel(), 1);
  ShowGain(elements.GetCharacterPowerDeltaLabel(),
           character->GetModifiedPowerLevel(1, 0, 0) - character->GetPowerLevel());

  const int missing = next_level_xp_ - current_xp_;
  const int for_each = Get(Keys::XP_PER_UNIT_CURRENCY);
  const int useful = for_each > 0 ? (missing + for_each - 1) / for_each : 1;
  // At least 1: even with enough experience, a hero only levels up when he gets more.
  quantity_->SetMaximum(std::min(available_, std::max(useful, 1)));
  Analytics::EndRegionDelayed(ProfilerRegionId::CharacterLevelUpLoad);
  ReportOnHiding(EventId::CharacterLevelUpPopupClosed,
                 CharacterCookie(character_uid_, missing, available_));
}

void CharacterUseXpPopupScreen::OnQuantityChanged() const {
  const CharacterUpgradeElements& elements = GetElements();
  const int count = quantity_->GetQuantity();
  const int xp = count * Get(Keys::XP_PER_UNIT_CURRENCY);
  elements.GetMtrLevelProgressDeltaImage().SetFillAmount(
      UIUtils::GetShare(current_xp_ + xp, next_level_xp_));
  elements.GetSetAmntLabel().SetText(available_ > 0
                                         ? GetText(StringId::ADD_OR_REMOVE_FORMAT, count, xp)
                                         : GetText(StringId::ADD_OR_REMOVE));
  ShowOwned(available_ - count);
  elements.GetConfirmTemplate().GetInstance().GetPrimaryButton().SetEnabled(count > 0);
  ShowGains();
}

bool CharacterUseXpPopupScreen::CompletesLevel() const {
  return current_xp_ + quantity_->GetQuantity() * Get(Keys::XP_PER_UNIT_CURRENCY) >= next_level_xp_;
}

void CharacterUseXpPopupScreen::ShowGains() const {
  const CharacterUpgradeElements& elements = GetElements();
  elements.GetVfxConfirmTemplate().SetVisible(quantity_->GetQuantity() > 0);
  const bool has_gains = IsVisible() && CompletesLevel();
  elements.GetLevelDeltaElement().SetAnimatorBool("isVisible", has_gains);
  elements.GetPowerDeltaElement().SetAnimatorBool("isVisible", has_gains);
}

void CharacterUseXpPopupScreen::OnConfirmButtonClicked() {
  const int count = quantity_->GetQuantity();
  if (count > 0 && PlayerMetaUtils::HasEnoughXpItems(count)) {
    // Leaves nothing to use for a second click.
    quantity_->SetMaximum(0);
    SetConfirmed();
    PlayerMetaUtils::ApplyXPItemsToCharacter(character_uid_, count);
  }
  ClosePopup();
}

}  // namespace Vantor
