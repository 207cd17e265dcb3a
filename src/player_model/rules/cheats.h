#pragma once

#include <cstdint>
#include <string_view>

#include "player_model/model/player_model.h"
#include "player_model/rules/character_stats.h"

namespace Vantor::TarvoShared::PlayerCheatsUtils {

// Changes by developers to their own accounts or those of testers, and by the backend to new ones.
// They cost nothing. Unknown characters and squads cause a `FatalException` or are ignored.

/// Stands for all characters, squads, items or slots.
constexpr std::string_view ALL = "all";
/// Stands for all characters that the player owns.
constexpr std::string_view OWN = "own";

/// Resets level, items, characters, squads, missions and the stock of stores to those of a new
/// player. Arena, operations, tutorials and the like stay.
void ResetPlayer(PlayerModel& player);

void SetAccountLevel(PlayerModel& player, int32_t level);
void SetPlayerPower(PlayerModel& player, int32_t power);
/// A negative number leaves the account's days unchanged. Also makes the next login reward due.
void SetLoginDays(PlayerModel& player, int32_t consecutive_days, int32_t monthly_days);

// `characters` is a uid, `ALL` or `OWN`.

/// Returns the characters, including those that the player had before. Does not accept `OWN`.
RecordList<CharacterData> TryForceUnlockCharacter(PlayerModel& player, std::string_view characters);
/// Removes characters, but never those that new players have. Does not accept `OWN`.
void LockCharacter(PlayerModel& player, std::string_view characters);
void SetCharacterXp(PlayerModel& player, std::string_view characters, int32_t xp);
void SetCharacterLevel(PlayerModel& player, std::string_view characters, int32_t level);
void SetCharacterRank(PlayerModel& player, std::string_view characters, int32_t rank);
/// `slot`: one of the character's upgrade slots, or `ALL`.
void SetCharacterSlot(PlayerModel& player, std::string_view characters, std::string_view slot,
                      int32_t tier);
/// Sets a random rank, level and slot tiers. `upgrades`: the tiers in percent of the level.
void SetCharacterFull(PlayerModel& player, std::string_view characters,
                      CharacterStatsUtils::Spread ranks, CharacterStatsUtils::Spread upgrades,
                      CharacterStatsUtils::Spread levels);
void SetCharacterShards(PlayerModel& player, std::string_view character, int32_t amount);

/// Returns the squads, including those that the player had before.
RecordList<SquadData> TryForceUnlockSquad(PlayerModel& player, std::string_view squads);

/// `type` is only used if `items` is `ALL`.
void SetInventoryItem(PlayerModel& player, std::string_view items, std::string_view type,
                      int32_t amount);
void GrantLotsOfEverything(PlayerModel& player);

void ForceUnlockAllMissions(PlayerModel& player);
void SetArenaStats(PlayerModel& player, int32_t rating, int32_t streak, bool did_win);
void GrantArenaWins(PlayerModel& player, int32_t wins);
void SetDailyRival(PlayerModel& player, const OptionalText& rival_id);
void SetDailyRivalEndTime(PlayerModel& player, int64_t time);
void UnlockStarterPack(PlayerModel& player, std::string_view bundle);
void SetAllBundleExpirationTimes(PlayerModel& player, int32_t seconds_from_now);

}  // namespace Vantor::TarvoShared::PlayerCheatsUtils
