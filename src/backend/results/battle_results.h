/*
 * Holds the backend's answers about battles, matchmaking and the arena. Each record names its
 * members in `JSON_RECORD`, whose order is the order of the keys in the text. Several answers
 * carry a whole `PlayerModel` by shared pointer, which is null if the backend sends none.
 */
#pragma once

#include <cstdint>

#include "player_model/model/battle_result.h"
#include "player_model/model/character_data.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

// The declaration is enough for the `shared_ptr` members below; code that looks into the account
// must include its header.
struct PlayerModel;

/// Answers "external2.battle.init".
struct BattleInitResult {
  // A missing or null key leaves the initial value, so here it cannot be told from a 0 that was
  // sent.
  int32_t ManifestVersion = 0;
  OptionalText ManifestPath;
  OptionalText ContentBaseUrl;
  // No value and an empty list are different states; check for a value before use.
  std::optional<TextList> Patches;

  JSON_RECORD(ManifestVersion, ManifestPath, ContentBaseUrl, Patches);
};

// Part of `FindMatchResult`, not an answer by itself.
struct OpponentMatchmakingInfoResult {
  OptionalText OpponentId;
  OptionalText OpponentName;
  OptionalText OpponentAvatar;
  int32_t OpponentLevel = 0;
  OptionalText OpponentGuildName;
  std::optional<RecordList<CharacterData>> OpponentCharacterSelection;
  OptionalText OpponentSquadSelection;

  // Some records here pass `AsSpelt()` and others do not. When adding one, compare its keys with
  // `expected_records.inc`.
  JSON_RECORD(AsSpelt(), OpponentId, OpponentName, OpponentAvatar, OpponentLevel, OpponentGuildName,
              OpponentCharacterSelection, OpponentSquadSelection);
};

/// Answers "player.findMatch".
struct FindMatchResult {
  /// Missing until a match is found.
  OptionalText RoomId;
  /// Secret: never logged.
  OptionalText Token;
  int32_t Count = 0;
  // Null unless the reply describes an opponent.
  std::shared_ptr<OpponentMatchmakingInfoResult> OpponentInfo;
  bool IsBotMatch = false;
  int32_t BotLevel = 0;
  /// Seconds until the player may begin a new battle, while an earlier one still runs; else 0.
  int32_t WaitTime = 0;
  bool WasCancelled = false;
  // The member has the same name as its type. The keyword `struct` makes the name mean the type
  // here, while `JSON_RECORD` below means the member.
  std::shared_ptr<struct PlayerModel> PlayerModel;
  /// The battle's map, if the backend chooses it.
  OptionalText MapId;

  JSON_RECORD(AsSpelt(), RoomId, Token, Count, OpponentInfo, IsBotMatch, BotLevel, WaitTime,
              WasCancelled, PlayerModel, MapId);
};

/// Answers "external2.battle.getSelection".
struct GetPlayerSelectionResult {
  OptionalText PlayerUid;
  std::optional<RecordList<CharacterData>> Characters;
  OptionalText PlayerName;
  OptionalText PlayerAvatarUid;
  OptionalText Squad;
  std::optional<RecordList<CharacterData>> BotCharacterSelection;
  OptionalText BotSquadSelection;

  JSON_RECORD(PlayerUid, Characters, PlayerName, PlayerAvatarUid, Squad, BotCharacterSelection,
              BotSquadSelection);
};

/// Answers "external2.battle.getAllSelections".
struct BattleGetAllPlayerSelectionsResult {
  // Its elements are the same records that "external2.battle.getSelection" answers singly.
  std::optional<RecordList<GetPlayerSelectionResult>> SelectionResults;

  JSON_RECORD(AsSpelt(), SelectionResults);
};

/// Answers "player.battle.getresults".
struct BattleGetResultsResult {
  std::shared_ptr<struct PlayerModel> PlayerModel;
  std::shared_ptr<ArenaEndResult> ArenaResult;
  int32_t Rank = 0;
  bool DidWin = false;

  // `Named` sets the key, which would otherwise follow from the member's name. Renaming
  // `ArenaResult` thus leaves the protocol unchanged, but renaming `Rank` would not.
  JSON_RECORD(PlayerModel, Named("arenaEndResult", ArenaResult), Rank, DidWin);
};

struct BattleConsolidationResult {
  std::shared_ptr<struct PlayerModel> PlayerModel;

  JSON_RECORD(AsSpelt(), PlayerModel);
};

struct BattleConsolidationInfo {
  int32_t WaitTime = 0;
  std::shared_ptr<struct PlayerModel> PlayerModel;

  JSON_RECORD(AsSpelt(), WaitTime, PlayerModel);
};

/// Answers "player.arena.processArenaEvent".
struct ProcessArenaEventResult {
  std::shared_ptr<struct PlayerModel> PlayerModel;

  JSON_RECORD(PlayerModel);
};

struct ArenaRoomResult {
  // A list of lists: each inner list of texts belongs to one element of `Rooms`.
  std::optional<std::vector<TextList>> Rooms;

  JSON_RECORD(Rooms);
};

struct ArenaStatsResult {
  int32_t Rating = 0;
  int32_t Streak = 0;
  bool DidWin = false;

  JSON_RECORD(Rating, Streak, DidWin);
};

}  // namespace Vantor::TarvoShared
