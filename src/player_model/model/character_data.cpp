/*
 * Creates a character from its content row, rates its power from level, rank and slot tiers, and
 * applies level-ups, slot upgrades and heal surcharges. The power figures share the same two
 * weighted sums, whose modifiers are read from the game constants at each call. The slot list can
 * be missing or short, so reads are bounds-checked first.
 */
#include "player_model/model/character_data.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "platform/text/format.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/shared_context.h"
#include "player_model/rule_exception.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

using Pellix::Format;
using Portway::SharedUtils::AddWrapped;
using Portway::SharedUtils::MultiplyWrapped;

std::shared_ptr<CharacterData> CharacterData::Create(std::string_view uid) {
  auto character = std::make_shared<CharacterData>();
  character->Uid = uid;
  const Pellix::Row& row = GetContent().GetRow(SheetId::Characters, uid);
  // A start of 0 or less in the content keeps the default that the record was constructed with.
  const auto set_if_positive = [](int32_t& value, int32_t start) {
    if (start > 0) value = start;
  };
  set_if_positive(character->Rank, row.GetInt(CharactersColumnId::StartingRank));
  set_if_positive(character->Level, row.GetInt(CharactersColumnId::StartingLevel));
  const auto tiers = row.GetIntArray(CharactersColumnId::StartingSlotLevels);
  // Entries beyond the last slot are ignored, and slots beyond a short list keep their defaults.
  for (size_t slot = 0; slot < std::min<size_t>(tiers.size(), SLOT_COUNT); slot++) {
    set_if_positive((*character->SlotTiers)[slot], tiers[slot]);
  }
  return character;
}

int32_t CharacterData::GetSlotTier(int slot) const {
  const bool has_slot = SlotTiers && slot >= 0 && slot < static_cast<int>(SlotTiers->size());
  return has_slot ? (*SlotTiers)[slot] : 0;
}

int32_t CharacterData::GetTotalUpgradeValue() const {
  int32_t sum = 0;
  for (int slot = 0; slot < SLOT_COUNT; slot++) sum = AddWrapped(sum, GetSlotTier(slot));
  return sum;
}

/// The power without upgrades.
static int32_t GetBasePower(int32_t level, int32_t rank) {
  return AddWrapped(MultiplyWrapped(level, ConstantUtils::Get(GameConstants::POWER_LEVEL_MODIFIER)),
                    MultiplyWrapped(rank, ConstantUtils::Get(GameConstants::POWER_RANK_MODIFIER)));
}

static int32_t GetUpgradePower(int32_t tiers) {
  return MultiplyWrapped(tiers, ConstantUtils::Get(GameConstants::POWER_UPGRADE_MODIFIER));
}

int32_t CharacterData::GetModifiedPowerLevel(int32_t levels, int32_t ranks,
                                             int32_t upgrades) const {
  // Divides after multiplying, so that truncation loses less: with a modifier of 7, four tiers add
  // 28 / 5 = 5, while dividing per tier would add only 4.
  return AddWrapped(GetBasePower(AddWrapped(Level, levels), AddWrapped(Rank, ranks)),
                    GetUpgradePower(AddWrapped(GetTotalUpgradeValue(), upgrades)) / SLOT_COUNT);
}

int32_t CharacterData::GetPowerFor(int slot) const {
  if (!SlotTiers || slot < 0 || slot >= static_cast<int>(SlotTiers->size())) return 0;
  // No division here: one tier in all five slots, divided by five, is that tier again.
  return AddWrapped(GetBasePower(Level, Rank), GetUpgradePower(GetSlotTier(slot)));
}

void CharacterData::IncrementEnergyCostAddMod(int32_t amount, int32_t base_cost) {
  // Computed in 64 bits, so that neither sum can overflow. The cap can also lower the value: at
  // level 10 with a base cost of 4, an 8 becomes 6.
  EnergyCostAddMod = Portway::SharedUtils::Saturate(
      std::min(int64_t{EnergyCostAddMod} + amount, int64_t{Level} - base_cost));
}

void CharacterData::LevelUp(int32_t xp_cost) {
  if (Xp < xp_cost) {
    throw FatalException(GameStatus::FailedLevelUpCharacter,
                         Format("Not enough xp to level up {0} at {1} to {2}", View(Uid), Level,
                                AddWrapped(Level, 1)));
  }
  // The rest carries over: 10 xp at a cost of 7 leave 3. The check above keeps it from going below
  // 0.
  Xp = Portway::SharedUtils::Saturate(int64_t{Xp} - xp_cost);
  Level = AddWrapped(Level, 1);
}

void CharacterData::UpgradeSlot(int slot) {
  // Two upper bounds, since the list may be shorter or longer than the number of slots.
  if (!SlotTiers || slot < 0 || slot >= SLOT_COUNT || slot >= static_cast<int>(SlotTiers->size())) {
    throw FatalException(GameStatus::FailedUpgradeSlotCharacter,
                         Format("Invalid slot {0} for {1}", slot, View(Uid)));
  }
  int32_t& tier = (*SlotTiers)[slot];
  // A tier may reach the level but not pass it: at level 2, a tier of 1 can rise, a tier of 2
  // can't.
  if (tier >= Level) {
    throw FatalException(
        GameStatus::FailedUpgradeSlotCharacter,
        Format("Can't go to higher tier than the character level (currentTier:{0}, level:{1})",
               tier, Level));
  }
  tier++;
}

std::string CharacterData::ToText() const {
  return Format(
      "uid: {0}\nlevel: {1}\txp: {2}\nrank: {3}\nnextRewardEligibleTimestamp: {4}\n"
      "Weapon:{5} Armor:{6} Active:{7} Passive:{8} Destiny:{9}",
      View(Uid), Level, Xp, Rank, NextRewardEligibleTimestamp, GetSlotTier(SLOT_WEAPON),
      GetSlotTier(SLOT_ARMOR), GetSlotTier(SLOT_ACTIVE), GetSlotTier(SLOT_PASSIVE),
      GetSlotTier(SLOT_DESTINY));
}

}  // namespace Vantor::TarvoShared
