#pragma once

#include <cstdint>

#include "player_model/model/battle_stats.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

/// How a battle went for the player.
struct BattleResult {
  int32_t ComputeTotalScore() const;
  int32_t ComputeUnitsScore() const;

  OptionalText MissionUid;
  /// 0 for a defeat.
  int32_t Stars = 0;
  std::optional<RecordList<BattleCharacterStats>> Stats;
  /// Enemies other than players' heroes. Summoned ones don't count.
  int32_t UnitsDefeated = 0;
  int32_t BossUnitsDefeated = 0;
  int32_t PlayerUnitsDefeated = 0;
  /// In milliseconds. Only set for missions.
  int32_t ElapsedTime = 0;
  /// The seconds that the countdown showed last; -1 if it is hidden or missing.
  int32_t TimeRemaining = 0;
  bool PlayerQuit = false;

  JSON_RECORD(MissionUid, Stars, Stats, UnitsDefeated, BossUnitsDefeated, PlayerUnitsDefeated,
              ElapsedTime, TimeRemaining, PlayerQuit);
};

// The rewards of battles. "From" and "To" mark a character's values before and after the rewards.

struct MissionEndCharacterUpdates {
  OptionalText CharacterUid;
  OptionalText RewardUidEarned;
  int32_t RewardAmountEarned = 0;
  int32_t FromXp = 0;
  int32_t ToXp = 0;
  int32_t FromLevel = 0;
  int32_t ToLevel = 0;
  int32_t TotalXpEarned = 0;

  JSON_RECORD(CharacterUid, RewardUidEarned, RewardAmountEarned, FromXp, ToXp, FromLevel, ToLevel,
              TotalXpEarned);
};

struct MissionEndResult {
  OptionalText MissionUid;
  std::optional<RecordList<MissionEndCharacterUpdates>> CharacterUpdates;
  OptionalText RivalBonusUidEarned;
  int32_t RivalBonusAmountEarned = 0;
  bool IsFirstTimeCompleted = false;

  JSON_RECORD(MissionUid, CharacterUpdates, RivalBonusUidEarned, RivalBonusAmountEarned,
              IsFirstTimeCompleted);
};

struct ArenaEndCharacterUpdates {
  OptionalText CharacterUid;
  int32_t FromXp = 0;
  int32_t ToXp = 0;
  int32_t FromLevel = 0;
  int32_t ToLevel = 0;
  bool RewardEligible = false;

  JSON_RECORD(CharacterUid, FromXp, ToXp, FromLevel, ToLevel, RewardEligible);
};

struct ArenaEndResult {
  std::optional<RecordList<ArenaEndCharacterUpdates>> CharacterUpdates;
  OptionalText RivalBonusUidEarned;
  int32_t RivalBonusAmountEarned = 0;
  int32_t CurrencyEarned = 0;
  /// The change of the player's rating. Only the backend sets it.
  int32_t TrophiesEarned = 0;
  /// The player has won so often of late that this victory earned no bonus, and doesn't count for
  /// rivalries and the alliance.
  bool IsBeyondLimit = false;

  JSON_RECORD(CharacterUpdates, RivalBonusUidEarned, RivalBonusAmountEarned, CurrencyEarned,
              TrophiesEarned, IsBeyondLimit);
};

}  // namespace Vantor::TarvoShared
