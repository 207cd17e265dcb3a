/*
 * Drives the popup that raises one ability slot of one hero, a tier at a time. Setup stores the
 * hero and slot, fills in what stays the same between tiers and hands over to ShowTier, which
 * fills in the rest and limits the quantity helper. The helper reports each change of the
 * selection to OnQuantityChanged, which works out power, cost and the state of the confirm button.
 * A click on confirm goes to Pay, and OnPaid then does the upgrade and either shows the next tier
 * or closes. OnGameScreenLoaded must run before Setup, because it creates portrait_ and quantity_.
 */
#include "screens/characters/ability_upgrade_popup_screen.h"

#include <algorithm>
#include <utility>

#include "analytics/analytics.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/model/character_data.h"
#include "player_model/rules/character_rules.h"
#include "ui/widgets/character_ability_slot_wrapper.h"
#include "ui/widgets/character_card_wrapper.h"
#include "ui/widgets/character_rarity_utils.h"
#include "ui/widgets/character_role_utils.h"
#include "ui/widgets/item_client_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

namespace Keys = TarvoShared::GameConstants;
using TarvoShared::ConstantUtils::Get;

/// The player's item for the next tier, or any that fits if he has none.
static std::string FindUpgradeItem(std::string_view character_uid, int slot) {
  // The owned item comes first because the same lookup names the item that OnConfirmButtonClicked
  // pays with, so the icon matches what is spent.
  std::string owned = PlayerMetaUtils::GetOwnedCharacterUpgradeItem(character_uid, slot);
  if (!owned.empty()) return owned;
  const std::string_view type = TarvoShared::GetCharacterSlotType(character_uid, slot);
  const auto items = Service::GetContentDatabase().GetAllUids(SheetId::InventoryItems);
  // Without an owned item, the first fitting one in the order of the content sheet stands in, so
  // that the popup can still show what the player needs.
  const auto found = std::ranges::find_if(items, [&](std::string_view item) {
    return TarvoShared::IsValidCharacterUpgradeItem(character_uid, type, item);
  });
  // Empty if no item in the sheet fits. The text is copied, so that it doesn't depend on the local
  // list.
  return found == items.end() ? std::string() : std::string(*found);
}

void AbilityUpgradePopupScreen::OnGameScreenLoaded() {
  const CharacterUpgradeElements& elements = GetElements();
  const TemplateCharacterCardElements& card = elements.GetCardEmptyRightTemplate().GetInstance();
  // Hidden once at loading, as nothing else in this class touches their visibility.
  Hide({&elements.GetConfirmImage(), &elements.GetLevelProgressElement(),
        &elements.GetShardProgressElement(), &elements.GetInventoryIconSpriteImage(),
        &card.GetCharRankElement(), &card.GetProgressTemplate().GetElement(),
        &card.GetCharStatsTopElement()});
  // Added once and kept, so that each later Setup only changes the sprites of the same portrait.
  portrait_ = &AddTemplateItem(portrait_template_, elements.GetInventoryIconElement(), "",
                               /*resize=*/true);
  // The icon of an ability needs wider margins than a portrait.
  card.GetPortraitImage().SetLocalScale({0.7F, 0.7F, 1});
  // Built here and not with the screen, because the helper needs the loaded elements. OnHidden and
  // ShowTier use it without a check.
  quantity_.emplace(elements, [this] { OnQuantityChanged(); });
  IButton& confirm = elements.GetConfirmIconTemplate().GetInstance().GetPrimaryIconLargeButton();
  confirm.OnClick = [this] { OnConfirmButtonClicked(); };
  elements.GetMaxAlertLabel().SetText(GetText(StringId::MAX_LEVEL_REACHED));

  const Ref<MappedElements> for_scripts = GetMappedElements();
  // Scripts find the buttons by these strings, so a changed name must be changed in the scripts
  // too.
  for_scripts->AddScriptableElement("upgradeButton", &confirm);
  for_scripts->AddScriptableElement("addBoostButton",
                                    &elements.GetAddTemplate().GetInstance().GetSecondaryButton());
  for_scripts->AddScriptableElement(
      "removeBoostButton", &elements.GetRemoveTemplate().GetInstance().GetSecondaryButton());
}

void AbilityUpgradePopupScreen::Setup(std::string character_uid, int slot) {
  // The parameter is moved from here, so everything below has to read character_uid_ instead.
  character_uid_ = std::move(character_uid);
  slot_ = slot;
  const ContentDatabase& content = Service::GetContentDatabase();
  const UpgradeSlotModel model(character_uid_, slot_);
  const std::string_view type =
      content.GetString(model.SlotUid, CharacterUpgradeSlotColumnId::Type, "");
  // A slot without a type gets a title with an empty insert, which avoids looking up a text for an
  // empty id.
  SetPopupTitle(GetText(StringId::UPGRADE_ABILITY, type.empty() ? "" : GetText(type)));

  const CharacterUpgradeElements& elements = GetElements();
  UIUtils::SetSprite("Icon_upgrade", elements.GetIconcostImage());
  CharacterRarityUtils::SetupRarity(portrait_->GetBgImage(), character_uid_);
  UIUtils::SetSprite(character_uid_, portrait_->GetCharacterPortraitImage(),
                     CharacterCardWrapper::SPRITE_GENERIC_CHARACTER);
  const TemplateCharacterCardElements& card = elements.GetCardEmptyRightTemplate().GetInstance();
  CharacterRarityUtils::SetupRarity(card, character_uid_);
  CharacterRoleUtils::Setup(content.GetString(character_uid_, CharactersColumnId::Role, ""),
                            nullptr, &card.GetCharClassImage());
  UIUtils::SetSprite(content.GetString(model.SlotUid, CharacterUpgradeSlotColumnId::Icon, ""),
                     card.GetPortraitImage());
  card.GetCharNameLabel().SetText(
      GetText(content.GetString(model.SlotUid, CharacterUpgradeSlotColumnId::NameId, "")));
  // Comes last because it reads character_uid_ and slot_, and finds them through the members only.
  ShowTier();
}

// Runs from Setup and again after each payment that leaves a tier to gain. It reads tier, cost and
// item count afresh, so that the item just spent is no longer counted.
void AbilityUpgradePopupScreen::ShowTier() {
  const CharacterUpgradeElements& elements = GetElements();
  const UpgradeSlotModel model(character_uid_, slot_);
  const int32_t cost = PlayerMetaUtils::GetCharacterSlotUpgradeCost(character_uid_, slot_);
  available_ = PlayerMetaUtils::GetNumOwnedCharacterUpgradeItems(character_uid_, slot_);
  UIUtils::SetSprite(ItemClientUtils::GetItemIcon(FindUpgradeItem(character_uid_, slot_)),
                     portrait_->GetDatatapeImage());
  // The description says what the next tier brings.
  elements.GetSetAmntLabel().SetText(
      Format("{0}\n{1}", GetText(StringId::UPGRADE_ABILITY_INCREASE_POWER, model.GetNextTier()),
             GetText(Service::GetContentDatabase().GetString(
                 model.SlotUid, CharacterUpgradeSlotColumnId::DescriptionId, ""))));
  elements.GetTierLabel().SetText(std::to_string(model.Tier));
  // This is the cap for the hero's current level, where the maximum notice replaces the tier
  // progress. OnPaid checks IsAtMaxLevel instead to decide whether the popup closes.
  elements.GetMaxElement().SetVisible(model.IsAtCurrentLevelMax);
  elements.GetTierProgressElement().SetVisible(!model.IsAtCurrentLevelMax);
  // One upgrade takes at most one item: with 3 owned the maximum is min(3, 1) = 1, with none it is
  // 0. At the cap it is 0 however many items there are, so nothing can be chosen.
  quantity_->SetMaximum(
      model.IsAtCurrentLevelMax ? 0 : std::min(available_, MAX_ABILITY_ITEM_FOR_UPGRADE));
  SendClientEvent(EventId::CharacterAbilityUpgradePopupOpened,
                  CharacterCookie(character_uid_, cost,
                                  PlayerMetaUtils::GetInventoryQuantity(Get(Keys::SOFT_CURRENCY))));
}

void AbilityUpgradePopupScreen::OnQuantityChanged() const {
  const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_);
  if (!character) return;
  const CharacterUpgradeElements& elements = GetElements();
  const int count = quantity_->GetQuantity();
  const int32_t power = character->GetPowerLevel();
  // Shows what would be left after the upgrade: 3 owned and 1 chosen gives 2.
  ShowOwned(available_ - count);
  elements.GetCharacterPowerLabel().SetText(
      GetText(StringId::CHARACTER_POWER, Service::GetLang().InjectNumericCommas(power)));
  // The gain is the power with the chosen tiers minus the power now, so 540 against 500 shows 40.
  ShowGain(elements.GetCharacterPowerDeltaBotLabel(),
           character->GetModifiedPowerLevel(0, 0, count) - power);
  // One item raises the ability by one tier, so the number of items is also the gain in tiers.
  ShowGain(elements.GetTierPowerDeltaLabel(), count);
  ShowCost(PlayerMetaUtils::GetCharacterSlotUpgradeCost(character_uid_, slot_), count > 0);
  elements.GetConfirmIconTemplate().GetInstance().GetPrimaryIconLargeButton().SetEnabled(count > 0);
  ShowGains();
}

// Called for a changed selection and by EnableVfx when effects return. The confirm effect depends
// on the selection alone, while the two gain animations also need the screen to be visible.
void AbilityUpgradePopupScreen::ShowGains() const {
  const CharacterUpgradeElements& elements = GetElements();
  const bool is_chosen = quantity_->GetQuantity() > 0;
  elements.GetVfxConfirmIconTemplate().SetVisible(is_chosen);
  const bool has_gains = IsVisible() && is_chosen;
  elements.GetPowerDeltaBotElement().SetAnimatorBool("isVisible", has_gains);
  elements.GetTierDeltaElement().SetAnimatorBool("isVisible", has_gains);
}

void AbilityUpgradePopupScreen::OnConfirmButtonClicked() {
  // Slots count from 0 here, but the last argument counts from 1: slot 0 is passed as "1".
  Pay(PlayerMetaUtils::GetCharacterSlotUpgradeCost(character_uid_, slot_),
      PlayerMetaUtils::GetOwnedCharacterUpgradeItem(character_uid_, slot_),
      std::to_string(slot_ + 1));
}

void AbilityUpgradePopupScreen::OnPaid() {
  Analytics::BeginRegion(ProfilerRegionId::CharacterAbilityUpgradeLoad);
  // The item is looked up again and not remembered from the click, so both places depend on the
  // same lookup giving the item that was offered.
  PlayerMetaUtils::UpgradeCharacterSlot(
      character_uid_, slot_, PlayerMetaUtils::GetOwnedCharacterUpgradeItem(character_uid_, slot_));
  Analytics::EndRegionDelayed(ProfilerRegionId::CharacterAbilityUpgradeLoad);
  // Shows the next tier without a selection, so that a double click doesn't pay twice.
  UpgradeSlotModel(character_uid_, slot_).IsAtMaxLevel ? ClosePopup() : ShowTier();
}

}  // namespace Vantor
