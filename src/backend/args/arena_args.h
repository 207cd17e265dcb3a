#pragma once

#include <cstdint>

#include "backend/args/player_id_args.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

// Commands about the arena, the daily rival and operations.

/// Arguments of "player.findMatch".
struct FindMatchArgs : PlayerIdArgs {
  int32_t Players = 0;
  std::optional<TextList> Characters;
  bool ShouldCancel = false;
  /// 0 to 999; tells the search apart from others in the log.
  int32_t MatchRequestID = 0;
  OptionalText Region;
  OptionalText Squad;
  OptionalText MapId;
  /// In milliseconds.
  float Ping = 0;

  JSON_RECORD(Players, Characters, ShouldCancel, MatchRequestID, Region, Squad, MapId, Ping,
              MembersOf<PlayerIdArgs>());
};

/// Arguments of "player.arena.notifyDisconnect".
struct ArenaOpponentArgs : PlayerIdArgs {
  /// The opponent's player id, or "bot".
  OptionalText OpponentId;
  /// "unknown" without a battle.
  OptionalText BattleId;

  JSON_RECORD(OpponentId, BattleId, MembersOf<PlayerIdArgs>());
};

/// Arguments of "player.arena.claimMilestoneReward" and "player.arena.claimEventRewards".
struct ClaimArenaEventRewardArgs : PlayerIdChecksumArgs {
  OptionalText ArenaEventId;

  JSON_RECORD(ArenaEventId, MembersOf<PlayerIdChecksumArgs>());
};

struct ArenaRoomSetArgs : PlayerIdChecksumArgs {
  int32_t RoomNumber = 0;
  bool IsJoining = false;

  JSON_RECORD(RoomNumber, IsJoining, MembersOf<PlayerIdChecksumArgs>());
};

struct EventRewardsArgs : PlayerIdArgs {
  int64_t EventTimestamp = 0;
  int32_t EventPlayerRank = 0;

  JSON_RECORD(EventTimestamp, EventPlayerRank, MembersOf<PlayerIdArgs>());
};

struct ArenaStatsArgs : PlayerIdArgs {
  int32_t Rating = 0;
  int32_t Streak = 0;
  bool DidWin = false;

  JSON_RECORD(Rating, Streak, DidWin, MembersOf<PlayerIdArgs>());
};

struct ArenaWinsArgs : PlayerIdArgs {
  int32_t Wins = 0;

  JSON_RECORD(Wins, MembersOf<PlayerIdArgs>());
};

struct DailyRivalArgs : PlayerIdArgs {
  OptionalText DailyRivalId;

  JSON_RECORD(DailyRivalId, MembersOf<PlayerIdArgs>());
};

struct DailyRivalTimeArgs : PlayerIdArgs {
  int32_t Minutes = 0;

  JSON_RECORD(Minutes, MembersOf<PlayerIdArgs>());
};

/// Arguments of "player.operations.claimDailyOperation" and
/// "player.operations.claimPersistentOperation".
struct OperationArgs : PlayerIdChecksumArgs {
  OptionalText OperationUId;

  JSON_RECORD(OperationUId, MembersOf<PlayerIdChecksumArgs>());
};

/// Arguments of "player.operations.refreshOperations".
struct RefreshOperationArgs : PlayerIdChecksumArgs {
  JSON_RECORD(MembersOf<PlayerIdChecksumArgs>());
};

}  // namespace Vantor::TarvoShared
