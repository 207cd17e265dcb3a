// The panels for rank, level and abilities on a hero's page.

#include <algorithm>

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "player_meta/character_data_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/character_data.h"
#include "player_model/model/inventory.h"
#include "player_model/rules/character_rules.h"
#include "screens/characters/character_details_screen.h"
#include "shared_support/integers.h"
#include "ui/widgets/character_ability_slot_wrapper.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

using TarvoShared::CharacterData;

namespace {

// Bar and text come from the same two numbers, so they can't disagree.
void ShowMeter(IProgressImage& meter, ILabel& count, int part, int whole) {
  meter.SetFillAmount(UIUtils::GetShare(part, whole));
  count.SetText(StringFormatUtils::FormatShare(part, whole));
}

/// Makes the background black if the player doesn't own the hero.
void ShowGround(ISpriteImage& ground, bool is_owned) {
  UIUtils::UpdateRGB(ground, is_owned ? Color{1, 1, 1, 1} : Color{0, 0, 0, 1});
}

/// Resets the opposite trigger, which may have been set in the same frame for another hero.
void PlayShowOrHide(IElement& element, bool shows) {
  element.ResetAnimatorTrigger(shows ? "hide" : "show");
  element.SetAnimatorTrigger(shows ? "show" : "hide");
}

/// How many of the player's items can upgrade an ability of the hero.
int32_t CountUpgradeItems(const std::string& character_uid) {
  // The slots come from the hero's content row, so the count also works for a hero the player
  // doesn't own.
  const auto slots =
      Service::GetContentDatabase().GetStringArray(character_uid, CharactersColumnId::UpgradeSlots);
  int32_t count = 0;
  for (const auto& item : PlayerMetaUtils::GetInventoryItems()) {
    // Each stack is tested once against all slots, so a stack of 4 that fits two slots adds 4 and
    // not 8.
    const bool fits = std::ranges::any_of(slots, [&](std::string_view slot) {
      const std::string_view type =
          Service::GetContentDatabase().GetString(slot, CharacterUpgradeSlotColumnId::Type, "");
      return TarvoShared::IsValidCharacterUpgradeItem(character_uid, type,
                                                      TarvoShared::View(item->Uid));
    });
    // Stops at the largest value instead of overflowing if the stacks add up to too much.
    if (fits) count = Portway::SharedUtils::AddSaturated(count, item->Quantity);
  }
  return count;
}

}  // namespace

// Does the work that doesn't depend on the hero: fixed texts, sprites and click handlers. It runs
// once at loading, and the Refresh methods later fill in or hide the same elements for each hero.
void CharacterDetailsScreen::SetUpPanels() {
  const CharacterDetailsElements& elements = GetElements();
  elements.GetAbilitiesTitleLabel().SetText(GetText(StringId::ABILITIES));
  elements.GetCurrentLevelLabelLabel().SetText(GetText(StringId::LEVEL));
  elements.GetMaxLevelLabel().SetText(GetText(StringId::MAXIMUM_LEVEL));
  elements.GetMaxRankLabel().SetText(GetText(StringId::MAXIMUM_RANK));
  elements.GetLockedLabel().SetText(GetText(StringId::CHARACTER_LOCKED));
  // Healing is offered where a team is chosen.
  elements.GetBtnHealTemplate().SetVisible(false);

  const struct {
    ITemplate<BtnTemplateInfoElements> Button;
    EventId Event;
  } infos[] = {
      {elements.GetInfoRankTemplate(), EventId::CharacterRankInfoClicked},
      {elements.GetInfoLevelTemplate(), EventId::CharacterLevelInfoClicked},
      {elements.GetInfoAbilitiesTemplate(), EventId::CharacterAbilityInfoClicked},
  };
  for (const auto& [button, event] : infos) {
    // The handler outlives this table, so it keeps its own copy of the event id.
    button.GetInstance().GetPrimaryInfoButton().OnClick = [event = event] {
      SendClientEvent(event);
    };
  }

  // The whole rank area reacts to clicks, but only while the rank-up button is visible.
  // RefreshRank thus decides for both, and a locked hero or one at the maximum rank opens no
  // popup.
  elements.GetUpgradeRankButton().OnClick = [this] {
    if (GetElements().GetBtnRankUpTemplate().IsVisible()) OnRankUpButtonClicked();
  };
  GetMappedElements()->AddScriptableElement("rankSpotlightCenter",
                                            &elements.GetUpgradeRankButton());
  SetUpButton(elements.GetBtnRankUpTemplate(), GetText(StringId::RANK_UP_BUTTON),
              [this] { OnRankUpButtonClicked(); });
  UIUtils::SetSprite("IconDatatape1", elements.GetBtnRankUpTemplate().GetInstance().GetIconImage());
  AddTemplateItemMapping(elements.GetBtnRankUpTemplate().GetInstance(), "rankUp");
  SetUpButton(elements.GetBtnUseCreditsTemplate(), GetText(StringId::LEVEL_UP),
              [this] { OnUseCreditsButtonClicked(); });
  UIUtils::SetSprite("IconXpMedal",
                     elements.GetBtnUseCreditsTemplate().GetInstance().GetIconImage());
  AddTemplateItemMapping(elements.GetBtnUseCreditsTemplate().GetInstance(), "xpButton");
}

void CharacterDetailsScreen::RefreshRank() const {
  const CharacterDetailsElements& elements = GetElements();
  const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_);
  int32_t shards = 0;
  int32_t required = 0;
  // Both calls fill the same two numbers: for an owned hero the shards toward the next rank,
  // otherwise those toward the unlock. One meter can therefore serve both cases.
  character ? CharacterDataUtils::CanRankUp(character.get(), shards, required)
            : CharacterDataUtils::CanUnlock(character_uid_, shards, required);
  // A negative requirement means that there is no further rank. With 12 shards of 30 the meter
  // shows, with -1 it gives way to the maximum label.
  const bool is_at_max = required < 0;
  elements.GetRankTitleLabel().SetText(character
                                           ? GetText(StringId::CHARACTER_RANK, character->Rank)
                                           : GetText(StringId::CHARACTER_LOCKED));
  elements.GetCharDetailsDetailsUpgradeRankRankElement().SetVisible(character != nullptr);
  // A locked hero still gets the meter, but no button, because ranks need an owned hero.
  elements.GetBtnRankUpTemplate().SetVisible(character && !is_at_max);
  elements.GetMaxRankLabel().SetVisible(is_at_max);
  elements.GetCharShardProgressElement().SetVisible(!is_at_max);
  elements.GetShardCountLabel().SetVisible(!is_at_max);
  ShowMeter(elements.GetMtrShardProgressImage(), elements.GetShardCountLabel(), shards, required);
  ShowGround(elements.GetRankTitleBgImage(), character != nullptr);
}

void CharacterDetailsScreen::RefreshLevel() const {
  const CharacterDetailsElements& elements = GetElements();
  const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_);
  int32_t next_level_xp = 0;
  // The pointer is null for a locked hero. The result must then be false, because the meter below
  // reads the hero's Xp with no check beyond can_level.
  const bool can_level = CharacterDataUtils::HasNextLevel(character.get(), next_level_xp);
  // A locked hero is shown at level 1.
  elements.GetCurrentLevelLabel().SetText(std::to_string(character ? character->Level : 1));
  elements.GetBtnUseCreditsTemplate().SetVisible(can_level);
  elements.GetXpProgressMeterElement().SetVisible(can_level);
  elements.GetXpCountLabel().SetVisible(can_level);
  // There are three cases: a hero who can level gets meter and button, an owned one who can't gets
  // this label, and a locked one gets neither.
  elements.GetMaxLevelLabel().SetVisible(character && !can_level);
  if (can_level) {
    ShowMeter(elements.GetMtrXpProgressImage(), elements.GetXpCountLabel(), character->Xp,
              next_level_xp);
  }
  ShowGround(elements.GetCurrentLevelBgImage(), character != nullptr);
}

void CharacterDetailsScreen::RefreshAbilitySlots() {
  const CharacterDetailsElements& elements = GetElements();
  // Must go upward from 0, because RefreshAbilitySlot creates a missing card only when its index
  // is exactly the next one in the list.
  for (int i = 0; i < CharacterData::SLOT_COUNT; i++) RefreshAbilitySlot(i);
  elements.GetStateLabel().SetText(
      StringFormatUtils::FormatAmount(CountUpgradeItems(character_uid_)));
  ShowGround(elements.GetAbilitiesBgImage(),
             PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_) != nullptr);
}

// Translates a slot of the hero into a list and an index in it. Normal slots keep their number,
// the others start again at 0: if there were 3 normal slots, slot 4 would be index 1 of the
// special list. Everything that needs an ability card goes through here, so that creation and
// lookup agree.
CharacterDetailsScreen::CardPlace CharacterDetailsScreen::GetAbilityCardPlace(int slot) const {
  const CharacterDetailsElements& elements = GetElements();
  if (slot < NUM_NORMAL_ABILITY_SLOTS) return {elements.GetAbilitySlotsListBox(), slot};
  return {elements.GetAbilitySlotsSpecialListBox(), slot - NUM_NORMAL_ABILITY_SLOTS};
}

void CharacterDetailsScreen::RefreshAbilitySlot(int slot) {
  const auto [list, index] = GetAbilityCardPlace(slot);
  // Cards are created on the first pass and then reused for each hero that is shown.
  if (index == list.GetItemCount()) list.CreateItem(ability_card_template_);
  auto& card = *list.GetItem<TemplateCharacterAbilityCardElements>(index);
  const UpgradeSlotModel model(character_uid_, slot);
  // If the hero has no such slot, the card is hidden but stays in the list, which keeps the
  // indexes of the others right.
  card.GetRootElement().SetVisible(!model.SlotUid.empty());
  if (model.SlotUid.empty()) return;
  // A reused card may still carry the slot id of the hero shown before, so that id is dropped
  // before the new one is set.
  list.ResetItemId(card);
  list.SetItemId(card, model.SlotUid);
  CharacterAbilitySlotWrapper::Setup(
      card, model, /*use_current_tier=*/true, [this, slot] { OnAbilitySelected(slot); },
      buff_icon_template_);
}

void CharacterDetailsScreen::FrameOpenedAbility(bool is_on) const {
  // Empty until an ability has been clicked, so there is no card to frame yet.
  if (!opened_slot_) return;
  const auto [list, index] = GetAbilityCardPlace(*opened_slot_);
  PlayShowOrHide(
      list.GetItem<TemplateCharacterAbilityCardElements>(index)->GetAbilityUpgradeReturnElement(),
      is_on);
}

// Turns the effects of the page on or off. RefreshOnVisible calls it with true after the panels
// are filled; DisableVfx and a switch of heroes call it with false. What is ready is worked out
// anew at each call, while the has_..._grown_ flags carry gains over from events that came
// earlier.
void CharacterDetailsScreen::ShowVfx(bool is_on) {
  const CharacterDetailsElements& elements = GetElements();
  const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_);
  int32_t next_level_xp = 0;
  const bool can_rank_up = CharacterDataUtils::CanRankUp(character.get());
  // A next level alone isn't enough for the badge: the player also needs at least one XP item to
  // spend.
  const bool can_level_up = CharacterDataUtils::HasNextLevel(character.get(), next_level_xp) &&
                            PlayerMetaUtils::HasEnoughXpItems(1);
  bool can_upgrade = false;
  for (int slot = 0; slot < CharacterData::SLOT_COUNT; slot++) {
    // One ready slot is enough to light the badge for the whole abilities panel.
    can_upgrade |= UpgradeSlotModel(character_uid_, slot).IsUpgradeReady;
  }
  const struct {
    bool IsReady;
    IElement& Shine;
    ITemplate<TemplateCharacterDetailsUpgradeNotifElements> Badge;
  } badges[] = {
      {can_rank_up, elements.GetVfxBtnRankUpElement(), elements.GetUpgradeNotifRankTemplate()},
      {can_level_up, elements.GetVfxBtnUseCreditsElement(),
       elements.GetUpgradeNotifLevelTemplate()},
      {can_upgrade, elements.GetVfxUpgradeIconElement(),
       elements.GetUpgradeNotifAbilitiesTemplate()},
  };
  // Turning off plays the hide animation for all three badges, whether or not they were ready.
  for (const auto& [is_ready, shine, badge] : badges) {
    shine.SetVisible(is_on && is_ready);
    PlayShowOrHide(badge.GetInstance().GetRootElement(), is_on && is_ready);
  }
  // Unlike the badges, this icon ignores is_on, so it stays up while the effects are off, for
  // example behind a popup.
  PlayShowOrHide(elements.GetUpgradeIconElement(), can_upgrade);
  elements.GetShardProgressElement().SetAnimatorBool("highlight", is_on && can_rank_up);
  if (is_on && can_rank_up) SendClientEvent(EventId::CharacterRankUpNotified);

  // When turning off, the test ends at !is_on and leaves the flag alone, so a gain noted meanwhile
  // waits for the next call with true. That call clears the flag, so the frame plays once for each
  // gain.
  if (!is_on || std::exchange(has_slot_grown_, false)) FrameOpenedAbility(is_on);
  const auto show_gain = [is_on](IElement& effect, bool& has_grown) {
    // Doesn't hide the effect if there is no new gain: an earlier call may have just started it.
    if (!is_on || std::exchange(has_grown, false)) effect.SetVisible(is_on);
  };
  // The rank effect needs a new rank, while the power effect follows a gain in rank, level or
  // ability.
  show_gain(elements.GetVfxDivRankElement(), has_rank_grown_);
  show_gain(elements.GetVfxDivPowerElement(), has_power_grown_);
}

}  // namespace Vantor
