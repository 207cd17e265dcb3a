/*
 * Fills a hero's card and drives the animator flags that give it its look. `SetupCoreElements`
 * writes the basic content, and the two player variants add the player's own data and the shard
 * progress. `OnVisible` sets the flags that depend on the current situation, while `SetSelected`
 * and `SetCardStateBasedOnRestrictions` change one flag each. Call the latter after `OnVisible`,
 * because both write `isDisabled` and the last call wins.
 */
#include "ui/widgets/character_card_wrapper.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/characters_sheets.h"
#include "core/host/service.h"
#include "player_meta/character_data_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/player_model.h"
#include "shared_support/development_status.h"
#include "ui/bindings/template_character_card_elements.h"
#include "ui/widgets/character_rarity_utils.h"
#include "ui/widgets/character_role_utils.h"
#include "ui/widgets/progress_meters.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor::CharacterCardWrapper {

// A null `character` stands for a hero who isn't owned: the card looks locked, and rank, stats and
// power are hidden.
void SetupCoreElements(const Card& card, std::string_view uid,
                       const TarvoShared::CharacterData* character, bool show_power) {
  const Lang& lang = Service::GetLang();
  UIUtils::SetSprite(uid, card.GetPortraitImage(), SPRITE_GENERIC_CHARACTER);
  CharacterRoleUtils::Setup(
      Service::GetContentDatabase().GetString(uid, CharactersColumnId::Role, ""), nullptr,
      &card.GetCharClassImage());
  CharacterRarityUtils::SetupRarity(card, uid);
  card.GetCharNameLabel().SetText(lang.Get(Format("name_{0}", uid)));
  // Hidden by default; `SetupPlayerCharacterWithProgress` decides on it again after this call.
  card.GetProgressTemplate().SetVisible(false);
  card.GetPowerLabel().SetVisible(character && show_power);
  card.GetShardProgressLabel().SetVisible(character != nullptr);
  card.GetCharStatsTopElement().SetVisible(character != nullptr);
  if (character) {
    card.GetShardProgressLabel().SetText(lang.InjectNumericCommas(character->Rank));
    card.GetPowerLabel().SetText(lang.InjectNumericCommas(character->GetPowerLevel()));
  }
  card.GetTemplateCharacterCardElement().SetAnimatorBool("isLocked", !character);
  // Clears what an earlier hero may have left on a reused card, since `OnVisible` skips this flag
  // unless `ShouldShowFatigue` is set.
  card.GetTemplateCharacterCardElement().SetAnimatorBool("isFatigued", false);
}

void SetupPlayerCharacter(const Card& card, std::string_view uid, bool show_power) {
  // The temporary that owns the data lives until the end of this statement, so the raw pointer
  // stays valid during the call.
  SetupCoreElements(card, uid, PlayerMetaUtils::GetCharacterDataIfUnlocked(uid).get(), show_power);
}

void SetupPlayerCharacterWithProgress(const Card& card, std::string_view uid) {
  SetupPlayerCharacter(card, uid, /*show_power=*/true);
  card.GetCharNameElement().SetVisible(true);
  const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(uid);
  int32_t shards = 0;
  int32_t required = 0;
  // Both checks are called for their output parameters, and their results are dropped: the shards
  // count towards a rank for an owned hero, and towards the unlock otherwise.
  character ? CharacterDataUtils::CanRankUp(character.get(), shards, required)
            : CharacterDataUtils::CanUnlock(uid, shards, required);
  // A negative requirement means that there is nothing to progress towards; 0 still shows the
  // meter.
  card.GetProgressTemplate().SetVisible(required >= 0);
  if (required < 0) return;
  SequencedProgressMeter::SetStaticAmount(card.GetProgressTemplate(),
                                          UIUtils::GetShare(shards, required));
}

void OnVisible(const Card& card, std::string_view uid, const CardState& state) {
  const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(uid);
  const bool is_disabled = state.ShouldLockDisabledCharacters && IsDisabled(uid);
  IElement& look = card.GetTemplateCharacterCardElement();
  look.SetAnimatorBool("isBadged", state.IsBadgeable && CharacterDataUtils::CanImprove(uid));
  if (state.ShouldShowFatigue) {
    look.SetAnimatorBool("isFatigued",
                         character && !PlayerMetaUtils::IsCharacterRewardEligible(character.get()));
  }
  look.SetAnimatorBool("isLocked", !character);
  // The disabled look takes precedence, so such a hero isn't recommended even if the role fits.
  look.SetAnimatorBool("isRoleRecommended", state.IsRecommendedRole && !is_disabled);
  look.SetAnimatorBool("isDisabled", is_disabled);
  SequencedProgressMeter::OnVisible(card.GetProgressTemplate());
  SetSelected(card, state.IsSelected);
}

void SetSelected(const Card& card, bool is_selected) {
  card.GetTemplateCharacterCardElement().SetAnimatorBool("isSelected", is_selected);
}

bool IsDisabled(std::string_view uid) {
  return Portway::SharedUtils::GetDevelopmentStatus(Service::GetContentDatabase(), uid,
                                                    CharactersColumnId::DevelopmentStatus) ==
         DevelopmentStatus::Disabled;
}

bool IsTagRequirementMet(std::string_view uid, Tags mission_restrictions) {
  const Tags tags = Service::GetContentDatabase().GetStringArray(uid, CharactersColumnId::Tags);
  // Missing restrictions or missing tags count as met; otherwise one shared tag is enough. Tags
  // {a, b} meet {b, c}, but {a} alone doesn't.
  return mission_restrictions.empty() || tags.empty() ||
         std::ranges::find_first_of(tags, mission_restrictions) != tags.end();
}

void SetCardStateBasedOnRestrictions(const Card& card, std::string_view uid,
                                     Tags mission_restrictions) {
  // Unlike `OnVisible`, this marks a hero with the status `Disabled` without asking for
  // `ShouldLockDisabledCharacters`.
  card.GetTemplateCharacterCardElement().SetAnimatorBool(
      "isDisabled", IsDisabled(uid) || !IsTagRequirementMet(uid, mission_restrictions));
}

}  // namespace Vantor::CharacterCardWrapper
