#pragma once

#include <cstdint>
#include <string_view>

#include "player_model/model/battle_stats.h"
#include "player_model/model/character_data.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

namespace CharacterStatsUtils {

constexpr int32_t MAX_RANK = 12;
constexpr int32_t MAX_LEVEL = 50;
/// The levels at which `HasSlotAt` gives a character its last two slots.
constexpr int32_t PASSIVE_LEVEL_UNLOCK = 5;
constexpr int32_t DESTINY_LEVEL_UNLOCK = 10;

/// The item needed to unlock the character and raise its rank; empty if there is none.
std::string_view GetCharacterShardType(std::string_view character);
bool IsCollectible(std::string_view character);
/// True also without a release date.
bool IsCharacterReleased(std::string_view character);
/// Whether content lists `target` as a rival of `source`.
bool IsValidHeroRival(std::string_view source, std::string_view target);
/// Whether any source has a rival among the targets.
bool HasHeroRivalry(const TextList& sources, const TextList& targets);
/// Whether a generated character, such as a bot's, has the slot at this level. Characters that gain
/// levels get their slots by the column `UnlockLevel` instead.
bool HasSlotAt(int32_t level, int slot);

// The uids of unknown numbers are empty. Costs are for reaching the rank or level.
std::string_view GetRankUid(int32_t rank);
int32_t GetRankShardsCost(std::string_view rank_uid);
int32_t GetRankCurrencyCost(std::string_view rank_uid);
int32_t GetRankTier(std::string_view rank_uid);
std::string_view GetLevelUid(int32_t level);
/// The experience needed to reach the level from the previous one.
int32_t GetLevelXpCost(std::string_view level_uid);
// The uids of upgrade tiers by slot type, and the price of reaching them.
std::string_view GetUpgradeTierUid(int32_t tier, std::string_view slot_type);
int32_t GetUpgradeTierCurrencyCost(std::string_view tier_uid);

// The upgrade tier and rank expected at a level: a half and a tenth of the level, rounded up.
int32_t GetExpectedCharacterUpgradeLevel(int32_t level);
int32_t GetExpectedCharacterRank(int32_t level);
/// The experience gained between two states of a character; 0 if the level has fallen.
int32_t GetXpDifference(int32_t from_level, int32_t from_xp, int32_t to_level, int32_t to_xp);

/// A team that hasn't fought, as listed in the report of an arena battle.
std::shared_ptr<BattlePlayerStats> GetCharacterStats(OptionalText player_id,
                                                     const RecordList<CharacterData>& characters);

/// The average of a random value, and its largest deviation.
struct Spread {
  int32_t Average = 0;
  int32_t Range = 0;
};
/// Sets a random level, rank and slot tiers. `upgrades`: the tiers in percent of the level. Pass
/// the same variable as `draw` for several characters, so that they differ.
void SetRankUpgradeLevel(CharacterData& character, Spread ranks, Spread upgrades, Spread levels,
                         int32_t& draw);

}  // namespace CharacterStatsUtils

namespace SquadStatsUtils {

/// False without a release date, unlike `IsCharacterReleased`.
bool IsSquadReleased(std::string_view squad);

}  // namespace SquadStatsUtils
}  // namespace Vantor::TarvoShared
