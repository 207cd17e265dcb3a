#pragma once

#include <cstdint>
#include <string_view>

#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

/// A character that somebody owns or plays.
struct CharacterData {
  static constexpr int SLOT_WEAPON = 0;
  static constexpr int SLOT_ARMOR = 1;
  static constexpr int SLOT_ACTIVE = 2;
  static constexpr int SLOT_PASSIVE = 3;
  static constexpr int SLOT_DESTINY = 4;
  static constexpr int SLOT_COUNT = 5;

  /// A new character, with the initial rank, level and tiers from the content.
  static std::shared_ptr<CharacterData> Create(std::string_view uid);

  /// 0 for a slot that is locked or that the character lacks.
  int32_t GetSlotTier(int slot) const;
  int32_t GetTotalUpgradeValue() const;

  int32_t GetPowerLevel() const { return GetModifiedPowerLevel(0, 0, 0); }
  /// The power with this many additional levels, ranks and tiers.
  int32_t GetModifiedPowerLevel(int32_t levels, int32_t ranks, int32_t upgrades) const;
  /// The power if all slots had the tier of `slot`. 0 for a slot that the character lacks.
  int32_t GetPowerFor(int slot) const;

  /// Raises the price of the next heal, which is then at most the character's level.
  void IncrementEnergyCostAddMod(int32_t amount, int32_t base_cost);

  // These throw a `FatalException`, and change nothing, if a requirement is not met.
  void LevelUp(int32_t xp_cost);
  void UpgradeSlot(int slot);

  /// For tests.
  std::string ToText() const;

  OptionalText Uid;
  /// When the character will have rested and can earn rewards again; in milliseconds, as all times
  /// of the account.
  int64_t NextRewardEligibleTimestamp = 0;
  /// Added to the price of the character's next heal.
  int32_t EnergyCostAddMod = 0;
  /// Experience since the last level.
  int32_t Xp = 0;
  int32_t Level = 1;
  int32_t Rank = 1;
  /// By slot; 0 is locked. The backend may send fewer than there are slots, so use `GetSlotTier`.
  std::optional<std::vector<int32_t>> SlotTiers{{1, 1, 1, 0, 0}};
  int32_t RatingMod = 0;

  JSON_RECORD(Uid, NextRewardEligibleTimestamp, EnergyCostAddMod, Xp, Level, Rank, SlotTiers,
              RatingMod);
};

/// A squad of troops that the player owns.
struct SquadData {
  OptionalText Uid;

  JSON_RECORD(Uid);
};

}  // namespace Vantor::TarvoShared
