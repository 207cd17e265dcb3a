/*
 * Fills the header of a screen from two sources: the hero's row in the content database, and the
 * player's own record of him, which may be absent. It is a template, so bindings without a common
 * base can use it as long as they have the same getters. It keeps no state, so a call for another
 * hero simply overwrites the texts, images and click handlers.
 */
#pragma once

#include <string>
#include <string_view>

#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/characters_sheets.h"
#include "content/string_id.h"
#include "game/event_observers.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/character_data.h"
#include "ui/widgets/character_rarity_utils.h"
#include "ui/widgets/character_role_utils.h"

namespace Vantor::CharacterHeader {

/// Shows a hero's name, role, rarity, rank and power. `Elements`: the binding of a screen with this
/// header. The glowing lines are passed, since their names differ between the bindings.
template <class Elements>
void Show(const Elements& elements, ISpriteImage& upper_glow, ISpriteImage& lower_glow,
          std::string_view character_uid) {
  const Lang& lang = Service::GetLang();
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::Characters, character_uid);
  // Empty for a hero who isn't unlocked, so each use below needs a fallback: power 0 and rank 1.
  const auto character = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid);
  elements.GetCharNameLabel().SetText(lang.Get(Format("name_{0}", character_uid)));
  elements.GetCharDescLabel().SetText(lang.Get(Format("description_{0}", character_uid)));
  CharacterRoleUtils::Setup(row.GetString(CharactersColumnId::Role, ""), &elements.GetClassLabel(),
                            &elements.GetIconClassImage());
  elements.GetRarityLabel().SetText(lang.Get(row.GetString(CharactersColumnId::Rarity, "")));
  elements.GetPowerLabel().SetText(
      lang.InjectNumericCommas(character ? character->GetPowerLevel() : 0));
  elements.GetRankLabel().SetText(std::to_string(character ? character->Rank : 1));
  elements.GetClassTitleLabel().SetText(lang.Get(StringId::CLASS));
  elements.GetPowerTitleLabel().SetText(lang.Get(StringId::POWER));
  elements.GetStatsRankTitleLabel().SetText(lang.Get(StringId::RANK));
  CharacterRarityUtils::SetupRarityForInfo(upper_glow, lower_glow, elements.GetRarityBgImage(),
                                           elements.GetSubInfoBgImage(), character_uid);
  // The handlers capture neither the elements nor the hero, so they may outlive this call and need
  // no update when the hero changes.
  elements.GetRarityButton().OnClick = [] { SendClientEvent(EventId::CharacterRarityInfoClicked); };
  elements.GetIconClassButton().OnClick = [] { SendClientEvent(EventId::CharacterRoleClicked); };
}

}  // namespace Vantor::CharacterHeader
