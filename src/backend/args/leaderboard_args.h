/*
 * Plain argument records for commands about leaderboards, each adding its own fields to the player
 * id it inherits. The `JSON_RECORD` line of a struct names the fields that take part in
 * serialization, own fields first and those of the base last, so a new field must be listed there
 * as well.
 */
#pragma once

#include <cstdint>

#include "backend/args/player_id_args.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

// Commands about leaderboards; unused.

struct LeaderboardCreateArgs : PlayerIdArgs {
  OptionalText Type;
  int32_t Mode = 0;
  int64_t StartTime = 0;
  int64_t EndTime = 0;

  JSON_RECORD(Type, Mode, StartTime, EndTime, MembersOf<PlayerIdArgs>());
};

struct LeaderboardGetAroundMyRankArgs : PlayerIdArgs {
  // An unset list differs from an empty one: the optional has no value until somebody assigns a
  // list, even one without entries.
  std::optional<TextList> LeaderboardIds;
  int32_t Window = 0;

  JSON_RECORD(LeaderboardIds, Window, MembersOf<PlayerIdArgs>());
};

struct LeaderboardGetInfoArgs : PlayerIdArgs {
  OptionalText LeaderboardId;
  int32_t Low = 0;
  int32_t High = 0;

  JSON_RECORD(LeaderboardId, Low, High, MembersOf<PlayerIdArgs>());
};

struct LeaderboardGetRankArgs : PlayerIdArgs {
  OptionalText LeaderboardId;
  std::optional<TextList> PlayerIds;

  JSON_RECORD(LeaderboardId, PlayerIds, MembersOf<PlayerIdArgs>());
};

struct LeaderboardGetScoreArgs : PlayerIdArgs {
  OptionalText LeaderboardId;
  std::optional<TextList> PlayerIds;

  JSON_RECORD(LeaderboardId, PlayerIds, MembersOf<PlayerIdArgs>());
};

struct LeaderboardSetScoreArgs : PlayerIdArgs {
  OptionalText LeaderboardId;
  int32_t Score = 0;
  OptionalText Metadata;

  JSON_RECORD(LeaderboardId, Score, Metadata, MembersOf<PlayerIdArgs>());
};

struct LeaderboardsGetArgs : PlayerIdArgs {
  OptionalText Type;

  JSON_RECORD(Type, MembersOf<PlayerIdArgs>());
};

}  // namespace Vantor::TarvoShared
