#pragma once

#include <cstdint>

#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

// The statistics of a battle's characters. Times are milliseconds.

/// What a character of the player's own team did in the battle.
struct BattleCharacterStats {
  OptionalText CharacterUid;
  /// How long this character was the active one.
  int32_t TimeUsed = 0;
  int32_t EnemiesDefeated = 0;
  int32_t DamageDealt = 0;
  int32_t ShotsFired = 0;
  /// Shots that were aimed at a character or building with health, even if they did no damage.
  int32_t ShotsHit = 0;

  JSON_RECORD(CharacterUid, TimeUsed, EnemiesDefeated, DamageDealt, ShotsFired, ShotsHit);
};

struct BattleEndCharacterStats {
  OptionalText CharacterUid;
  int32_t TimeUsed = 0;

  JSON_RECORD(CharacterUid, TimeUsed);
};

struct BattlePlayerStats {
  OptionalText PlayerId;
  std::optional<RecordList<BattleEndCharacterStats>> Characters;

  JSON_RECORD(PlayerId, Characters);
};

}  // namespace Vantor::TarvoShared
