/*
 * Works out the state of a hero's ability slot and shows it on a card or a descriptive panel.
 * `UpgradeSlotModel` takes a snapshot from the content sheets and the player's data. The card's
 * `Setup` derives visibility, texts and colours from that snapshot, while the panel's `Setup` gets
 * by with a slot uid and a level. Both end in `SetupBuffs`, which rebuilds the icon list and
 * starts the icons' animation. The snapshot doesn't follow later changes, so an upgrade calls for
 * a new one.
 */
#include "ui/widgets/character_ability_slot_wrapper.h"

#include <algorithm>
#include <utility>

#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "content/string_id.h"
#include "core/host/service.h"
#include "core/utils/string_utils.h"
#include "player_meta/character_data_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/character_data.h"
#include "screens/hud/widgets/buff_icon_wrapper.h"
#include "ui/bindings/template_ability_character_info_elements.h"
#include "ui/bindings/template_character_ability_card_elements.h"
#include "ui/bindings/template_icon_status_elements.h"
#include "ui/framework/ui_bundle.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

UpgradeSlotModel::UpgradeSlotModel(std::string_view character_uid, int index)
    : CharacterUid(character_uid), Index(index) {
  const ContentDatabase& content = Service::GetContentDatabase();
  const auto slots = content.GetStringArray(character_uid, CharactersColumnId::UpgradeSlots);
  // An index outside the hero's slots, negative ones included, leaves `SlotUid` empty and the
  // flags false.
  if (index < 0 || index >= static_cast<int>(slots.size())) return;
  SlotUid = slots[index];
  UnlockLevel = content.GetInt(SlotUid, CharacterUpgradeSlotColumnId::UnlockLevel);
  const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid);
  // For a hero who isn't owned, `SlotUid` and `UnlockLevel` are set by now, and the rest keeps its
  // defaults.
  if (!character) return;
  Tier = character->GetSlotTier(index);
  // The level must reach both bounds. With `UnlockLevel` 3 and tier 4, a hero of level 4 has the
  // slot unlocked, but at level 3 it counts as locked.
  IsUnlocked = character->Level >= UnlockLevel && character->Level >= Tier;
  IsAtCurrentLevelMax = Tier == character->Level;
  // A negative XP amount is taken to mean that no further level exists, so the tier's limit can't
  // rise any more.
  IsAtMaxLevel = IsAtCurrentLevelMax && CharacterDataUtils::GetNextLevelXp(*character) < 0;
  IsUpgradeReady = CharacterDataUtils::HasNextTier(*character, index) &&
                   !PlayerMetaUtils::GetOwnedCharacterUpgradeItem(character_uid, index).empty();
}

namespace CharacterAbilitySlotWrapper {

namespace {

std::string GetTextIfAny(std::string_view id) {
  return id.empty() ? "" : Service::GetLang().Get(id);
}

const Row& GetSlotRow(std::string_view slot_uid) {
  return Service::GetContentDatabase().GetRow(SheetId::CharacterUpgradeSlot, slot_uid);
}

// The background and the timer share one sprite, chosen by category and by whether the buff is
// positive. The fill uses the sprite of the same name with `_inner` appended.
void SetBuffSprites(const TemplateIconStatusElements& icon, const Row& buff) {
  const std::string_view ground = BuffIconWrapper::GetBuffCategoryBgSprite(
      StringUtils::ParseEnum<BuffCategory>(buff.GetString(BuffsColumnId::Category, "")),
      buff.GetBool(BuffsColumnId::IsPositive));
  UIUtils::SetSprite(ground, icon.GetIconBgImage());
  UIUtils::SetSprite(ground, icon.GetTimerFillImage());
  UIUtils::SetSprite(Format("{0}_inner", ground), icon.GetFillImage());
  UIUtils::SetSprite(buff.GetString(BuffsColumnId::IconAsset, ""), icon.GetIconImage());
  icon.GetTimerFillImage().SetFillAmount(1);
}

}  // namespace

void Setup(const TemplateCharacterAbilityCardElements& card, const UpgradeSlotModel& slot,
           bool use_current_tier, std::function<void()> on_click,
           const BuffIconTemplate& buff_icons) {
  const Lang& lang = Service::GetLang();
  const Row& row = GetSlotRow(slot.SlotUid);
  const bool is_open = slot.IsUnlocked || slot.IsAtMaxLevel;
  card.GetAbilityCardButton().OnClick = std::move(on_click);
  // A locked card stays enabled, since a click on it explains why it is locked.
  card.GetAbilityCardButton().SetEnabled(!slot.IsAtMaxLevel);
  // Also shows the ability on a locked card whose tier has reached the unlock level, as with
  // `UnlockLevel` 2, tier 4 and hero level 3. The lock element is then visible as well.
  card.GetAbilityElement().SetVisible(is_open || slot.UnlockLevel <= slot.Tier);
  card.GetAbilityLockedElement().SetVisible(!is_open);
  card.GetAbilityTitleLabel().SetText(
      GetTextIfAny(row.GetString(CharacterUpgradeSlotColumnId::Type, "")));

  card.GetAbilityTierLabel().SetVisible(is_open);
  card.GetAbilityRequirementLabel().SetVisible(!is_open);
  const int tier = use_current_tier ? slot.Tier : slot.GetNextTier();
  card.GetAbilityTierLabel().SetText(slot.IsAtMaxLevel
                                         ? lang.Get(StringId::LVL_FORMAT, lang.Get(StringId::MAX))
                                         : lang.Get(StringId::LVL_FORMAT, tier));
  card.GetAbilityTierLabel().SetColor(slot.IsUpgradeReady ? UIUtils::UPGRADE_GREEN_COLOR
                                                          : UIUtils::DEFAULT_POWER_COLOR);
  // Unlocking needs both bounds, so the label names the higher one: `UnlockLevel` 5 with tier 0
  // gives 5, and 2 with tier 4 gives 4.
  card.GetAbilityRequirementLabel().SetText(
      lang.Get(StringId::LVL_FORMAT, std::max(slot.UnlockLevel, slot.Tier)));

  const std::string_view icon = row.GetString(CharacterUpgradeSlotColumnId::Icon, "");
  // Without an icon name, both images keep their previous sprite and visibility.
  if (!icon.empty()) {
    card.GetAbilityImage().SetVisible(is_open);
    card.GetAbilityLockedImage().SetVisible(!is_open);
    UIUtils::SetSprite(icon, is_open ? card.GetAbilityImage() : card.GetAbilityLockedImage());
  }
  SetupBuffs(card.GetStatusEffectsListBox(), slot.SlotUid, buff_icons);
}

void Setup(const TemplateAbilityCharacterInfoElements& panel, std::string_view slot_uid, int level,
           const BuffIconTemplate& buff_icons) {
  using Columns = CharacterUpgradeSlotColumnId;
  const Row& row = GetSlotRow(slot_uid);
  UIUtils::SetSprite(row.GetString(Columns::Icon, ""), panel.GetAbilityIconImage());
  panel.GetAbilityTitleLabel().SetText(GetTextIfAny(row.GetString(Columns::NameId, "")));
  panel.GetAbilityDescriptionLabel().SetText(
      GetTextIfAny(row.GetString(Columns::DescriptionId, "")));
  panel.GetAbilityTypeLabel().SetText(GetTextIfAny(row.GetString(Columns::Type, "")));
  panel.GetAbilityLevelLabel().SetText(Service::GetLang().Get(StringId::LVL_FORMAT, level));
  SetupBuffs(panel.GetStatusEffectsListBox(), slot_uid, buff_icons);
}

void SetupBuffs(IListBox& list, std::string_view slot_uid, const BuffIconTemplate& buff_icons) {
  const auto buffs = GetSlotRow(slot_uid).GetStringArray(CharacterUpgradeSlotColumnId::Buffs);
  // Removes the icons of an earlier setup, so the same list can be filled repeatedly.
  list.ClearItems(/*destroy=*/true);
  list.SetVisible(!buffs.empty());
  for (const std::string_view uid : buffs) {
    const auto& icon = list.CreateItem(buff_icons);
    SetBuffSprites(icon, Service::GetContentDatabase().GetRow(SheetId::Buffs, uid));
  }
  ShowBuffIcons(list);
}

// Expects a list whose items are all `TemplateIconStatusElements`, as `SetupBuffs` creates them.
void ShowBuffIcons(const IListBox& list) {
  for (int i = 0; i < list.GetItemCount(); i++) {
    list.GetItem<TemplateIconStatusElements>(i)->GetStatusElement().SetAnimatorTrigger(
        "ShowInstant");
  }
}

}  // namespace CharacterAbilitySlotWrapper

}  // namespace Vantor
