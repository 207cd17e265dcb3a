/*
 * Runs the popup that sells a hero's next rank. Loading hides the unused parts of the shared
 * layout and adds the portrait that the setup later fills, so it must come first. A click on the
 * button goes through the payment of the base class, which calls back once the pennies are there;
 * only then does the popup close and the rank rise. Only the uid is kept between these steps, and
 * the player's record is looked up afresh in each.
 */
#include "screens/characters/character_rank_up_popup_screen.h"

#include <utility>

#include "analytics/analytics.h"
#include "player_meta/character_data_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/model/character_data.h"
#include "player_model/rules/character_stats.h"
#include "ui/widgets/character_card_wrapper.h"
#include "ui/widgets/character_rarity_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

namespace Keys = TarvoShared::GameConstants;
using TarvoShared::ConstantUtils::Get;

// The price belongs to the rank to be reached, not the present one: a hero of rank 3 pays the cost
// listed for rank 4.
static int32_t GetRankUpCost(const TarvoShared::CharacterData& character) {
  using namespace TarvoShared::CharacterStatsUtils;
  return GetRankCurrencyCost(GetRankUid(character.Rank + 1));
}

void CharacterRankUpPopupScreen::OnGameScreenLoaded() {
  const CharacterUpgradeElements& elements = GetElements();
  Hide({&elements.GetCardEmptyLeftTemplate().GetElement(), &elements.GetConfirmImage(),
        &elements.GetCharacterPowerBotElement(), &elements.GetInventoryButtonsElement(),
        &elements.GetLevelProgressElement(), &elements.GetTierProgressElement(),
        &elements.GetInventoryIconSpriteImage()});
  // The screen owns the item, so this pointer must not be deleted or used after the screen is
  // unloaded.
  portrait_ = &AddTemplateItem(datatape_template_, elements.GetInventoryIconElement(), "",
                               /*resize=*/true);
  IButton& confirm = elements.GetConfirmIconTemplate().GetInstance().GetPrimaryIconLargeButton();
  confirm.OnClick = [this] { OnConfirmButtonClicked(); };
  GetMappedElements()->AddScriptableElement("rankUpButton", &confirm);
}

void CharacterRankUpPopupScreen::Setup(std::string character_uid) {
  character_uid_ = std::move(character_uid);
  const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_);
  // Without a record there is no rank to raise, so no values are filled in, no report is prepared
  // and no opening is announced.
  if (!character) return;
  SetPopupTitle(GetText(StringId::RANK_UP_TITLE, character->Rank + 1));

  const CharacterUpgradeElements& elements = GetElements();
  UIUtils::SetSprite(character_uid_, portrait_->GetCharacterPortraitImage(),
                     CharacterCardWrapper::SPRITE_GENERIC_CHARACTER);
  CharacterRarityUtils::SetupRarity(*portrait_, character_uid_);
  UIUtils::SetSprite(Get(Keys::ITEM_DATATAPE_TEXTURE_HEROIC), elements.GetIconcostImage());
  ShowCharacterCard(character_uid_);
  // The gain is the power with one more rank minus the present power: 1200 against 1000 shows 200.
  ShowGain(elements.GetCharacterPowerDeltaLabel(),
           character->GetModifiedPowerLevel(0, 1, 0) - character->GetPowerLevel());
  ShowGain(elements.GetRankPowerDeltaLabel(), 1);
  ShowPrice();
  // The cost and the balance are recorded now, before a purchase can change them. The base class
  // sends them when the popup is hidden, whether or not the player has confirmed.
  ReportOnHiding(EventId::CharacterRankUpPopupClosed,
                 CharacterCookie(character_uid_, GetRankUpCost(*character),
                                 PlayerMetaUtils::GetInventoryQuantity(Get(Keys::SOFT_CURRENCY))));
  AnnounceOpening();
}

void CharacterRankUpPopupScreen::ShowPrice() const {
  const CharacterUpgradeElements& elements = GetElements();
  const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_);
  int32_t shards = 0;
  int32_t required = 0;
  // The call also writes the shards owned and required, so the lines that show them must follow
  // it. Its result drives the colour, the highlight, the cost and the button alike, which keeps
  // them in agreement.
  const bool can_rank_up = CharacterDataUtils::CanRankUp(character.get(), shards, required);
  ShowOwned(shards);
  elements.GetInventoryAmntLabel().SetColor(can_rank_up ? UIUtils::DEFAULT_COST_COLOR
                                                        : UIUtils::NOT_ENOUGH_COST_COLOR);
  elements.GetSetAmntLabel().SetText(GetText(StringId::RANK_UP_SHARD_REQUIREMENT, required));
  elements.GetMtrShardProgressImage().SetFillAmount(UIUtils::GetShare(shards, required));
  elements.GetMtrShardProgressHighlightImage().SetVisible(can_rank_up);
  ShowCost(character ? GetRankUpCost(*character) : 0, can_rank_up);
  elements.GetConfirmIconTemplate().GetInstance().GetPrimaryIconLargeButton().SetEnabled(
      can_rank_up);
}

// Runs at each change of visibility and again when the effects return, so it must stay repeatable:
// it only sets states from the current data.
void CharacterRankUpPopupScreen::ShowGains() const {
  const CharacterUpgradeElements& elements = GetElements();
  const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_);
  elements.GetVfxConfirmIconTemplate().SetVisible(CharacterDataUtils::CanRankUp(character.get()));
  elements.GetPowerDeltaElement().SetAnimatorBool("isVisible", IsVisible());
  elements.GetRankDeltaElement().SetAnimatorBool("isVisible", IsVisible());
}

void CharacterRankUpPopupScreen::OnConfirmButtonClicked() {
  // The record is read again because it may have changed since the setup. The price is therefore
  // that of the rank at the moment of the click.
  const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_);
  if (!character) return ClosePopup();
  Pay(GetRankUpCost(*character), character_uid_);
}

void CharacterRankUpPopupScreen::OnPaid() {
  // Must precede the closing, because the base class sends and drops the report once the popup is
  // hidden.
  SetConfirmed();
  // Closes first, since the celebration opens within the call below. Also prevents a second click.
  ClosePopup();
  // Begins before the call that opens the celebration, so that its loading is included in the
  // measurement.
  Analytics::BeginRegion(ProfilerRegionId::CharacterRankUpLoad);
  PlayerMetaUtils::RankUpCharacter(character_uid_);
}

}  // namespace Vantor
