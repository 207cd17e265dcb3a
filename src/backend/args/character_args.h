/*
 * Holds the arguments of commands on characters, squads and the player's power. Each struct
 * derives from PlayerIdChecksumArgs, directly or through CharacterArgs, adds its own fields and
 * lists them in JSON_RECORD, where MembersOf brings in those of the direct base. Numbers start at
 * 0 and flags at false. In this folder a struct without a comment above it is one that the game
 * never sends, so notes on such a struct belong inside it.
 */
#pragma once

#include <cstdint>

#include "backend/args/player_id_args.h"
#include "player_model/model/character_data.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

// Commands about characters and squads.

/// Arguments of "player.character.unlock", "player.character.rankUp" and "player.character.heal".
struct CharacterArgs : PlayerIdChecksumArgs {
  OptionalText CharacterUid;
  /// Where the player gave the command, for statistics. Only set for "player.character.heal".
  OptionalText Context;

  // CharacterSlotSetArgs takes this list over through MembersOf, so a field added here joins that
  // record too.
  JSON_RECORD(CharacterUid, Context, MembersOf<PlayerIdChecksumArgs>());
};

/// Arguments of "player.character.applyXpItems".
struct CharacterApplyXpItemsArgs : PlayerIdChecksumArgs {
  OptionalText CharacterUid;
  int32_t NumXpItems = 0;

  JSON_RECORD(CharacterUid, NumXpItems, MembersOf<PlayerIdChecksumArgs>());
};

/// Arguments of "player.character.upgradeSlot".
struct CharacterSlotUpgradeArgs : PlayerIdChecksumArgs {
  OptionalText CharacterUid;
  OptionalText ItemUid;
  // A number here, while CharacterSlotSetArgs has a text under the same name.
  int32_t Slot = 0;

  JSON_RECORD(CharacterUid, ItemUid, Slot, MembersOf<PlayerIdChecksumArgs>());
};

/// Arguments of "player.characters.select".
struct CharactersSelectArgs : PlayerIdChecksumArgs {
  // No list and an empty list are two different states.
  std::optional<TextList> Characters;
  bool EnteringPvP = false;

  JSON_RECORD(Characters, EnteringPvP, MembersOf<PlayerIdChecksumArgs>());
};

/// Arguments of "player.character.refreshEnergyCost".
struct CharacterRefreshEnergyCostArgs : PlayerIdChecksumArgs {
  // Without fields of its own, the record consists of the base's alone.
  JSON_RECORD(MembersOf<PlayerIdChecksumArgs>());
};

/// Arguments of "player.squad.select".
struct SquadSelectArgs : PlayerIdChecksumArgs {
  OptionalText Squad;

  JSON_RECORD(Squad, MembersOf<PlayerIdChecksumArgs>());
};

struct SquadArgs : PlayerIdChecksumArgs {
  OptionalText SquadUid;
  OptionalText Context;

  JSON_RECORD(SquadUid, Context, MembersOf<PlayerIdChecksumArgs>());
};

struct CharactersAddArgs : PlayerIdChecksumArgs {
  // Whole records, where CharactersSelectArgs has a list of texts under this name.
  std::optional<RecordMap<CharacterData>> Characters;

  JSON_RECORD(Characters, MembersOf<PlayerIdChecksumArgs>());
};

struct CharacterLevelSetArgs : PlayerIdChecksumArgs {
  /// A uid, "all" or "own", here and in the structs down to `SetCharacterFullArgs`.
  OptionalText CharacterUid;
  int32_t Level = 0;

  JSON_RECORD(CharacterUid, Level, MembersOf<PlayerIdChecksumArgs>());
};

struct CharacterRankSetArgs : PlayerIdChecksumArgs {
  OptionalText CharacterUid;
  // Not optional, so a rank that was never set looks the same as a rank of 0.
  int32_t Rank = 0;

  JSON_RECORD(CharacterUid, Rank, MembersOf<PlayerIdChecksumArgs>());
};

struct CharacterXpSetArgs : PlayerIdChecksumArgs {
  OptionalText CharacterUid;
  int32_t Xp = 0;

  JSON_RECORD(CharacterUid, Xp, MembersOf<PlayerIdChecksumArgs>());
};

struct CharacterSlotSetArgs : CharacterArgs {
  /// The slot's name, or "all".
  OptionalText Slot;
  int32_t Tier = 0;

  // Must name CharacterArgs, the direct base: with PlayerIdChecksumArgs instead, CharacterUid and
  // Context would drop out of the record.
  JSON_RECORD(Slot, Tier, MembersOf<CharacterArgs>());
};

struct SetCharacterFullArgs : PlayerIdChecksumArgs {
  OptionalText CharacterUid;
  int32_t RankAvg = 0;
  int32_t RankRange = 0;
  int32_t UpgradeAvg = 0;
  int32_t UpgradeRange = 0;
  int32_t LevelAvg = 0;
  int32_t LevelRange = 0;

  JSON_RECORD(CharacterUid, RankAvg, RankRange, UpgradeAvg, UpgradeRange, LevelAvg, LevelRange,
              MembersOf<PlayerIdChecksumArgs>());
};

struct SetCharacterShardsArgs : PlayerIdChecksumArgs {
  OptionalText CharacterUid;
  int32_t Quantity = 0;

  JSON_RECORD(CharacterUid, Quantity, MembersOf<PlayerIdChecksumArgs>());
};

struct LockCharacterArgs : PlayerIdChecksumArgs {
  /// A uid, or "all".
  OptionalText CharacterUid;

  JSON_RECORD(CharacterUid, MembersOf<PlayerIdChecksumArgs>());
};

struct PlayerPowerSetArgs : PlayerIdChecksumArgs {
  int32_t Power = 0;

  JSON_RECORD(Power, MembersOf<PlayerIdChecksumArgs>());
};

}  // namespace Vantor::TarvoShared
