/*
 * Plain data records for leaderboard replies, each naming its fields in `JSON_RECORD` so that the
 * JSON code can read and write them. Lists and maps are wrapped in `std::optional`, which tells an
 * absent collection from an empty one; check that they have a value before going through them. The
 * player's own leaderboard entries carry their metadata as a nested record, while the general
 * leaderboard entries keep theirs as plain text.
 */
#pragma once

#include <compare>
#include <cstdint>

#include "player_model/model/player_model.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

struct PlayerLeaderboardItem {
  // Copies a snapshot, so later changes to the player don't show until this is called again. The
  // player must have both `AccountDetails` and `Arena` set.
  void Update(const PlayerModel& player) {
    Name = player.AccountDetails->Name;
    AvatarUid = player.AccountDetails->CurrentAvatar;
    Wins = player.Arena->EventWins;
  }

  OptionalText Name;
  OptionalText AvatarUid;
  int32_t Wins = 0;

  JSON_RECORD(Name, AvatarUid, Wins);
};

struct PlayerLeaderboardData {
  OptionalText PlayerId;
  int32_t Score = 0;
  int32_t Rank = 0;
  // Null until set, so check it before reading a name or avatar from it.
  std::shared_ptr<PlayerLeaderboardItem> Metadata;

  JSON_RECORD(PlayerId, Score, Rank, Metadata);
};

/// Answers "player.arena.getLeaderboard" and "player.arena.getPrevLeaderboard".
struct PersonalLeaderboardDataResult {
  std::optional<RecordList<PlayerLeaderboardData>> Players;
  int32_t Rank = 0;

  JSON_RECORD(Players, Rank);
};

struct LeaderboardInfo {
  OptionalText LeaderboardId;
  OptionalText Type;
  int32_t Mode = 0;
  int64_t StartTime = 0;
  int64_t EndTime = 0;

  JSON_RECORD(LeaderboardId, Type, Mode, StartTime, EndTime);
};

struct LeaderboardsGetResult {
  std::optional<RecordList<LeaderboardInfo>> Leaderboards;

  JSON_RECORD(AsSpelt(), Leaderboards);
};

struct LeaderboardCreateResult {
  OptionalText LeaderboardId;

  JSON_RECORD(LeaderboardId);
};

struct LeaderboardPlayerInfo {
  OptionalText PlayerId;
  int32_t Score = 0;
  int32_t Rank = 0;
  OptionalText Metadata;

  JSON_RECORD(PlayerId, Score, Rank, Metadata);
};

struct LeaderboardGetAroundMyRankResult {
  /// By leaderboard.
  std::optional<TextMap<RecordList<LeaderboardPlayerInfo>>> Leaderboards;

  JSON_RECORD(Leaderboards);
};

struct LeaderboardGetInfoResult {
  std::optional<RecordList<LeaderboardPlayerInfo>> Players;

  JSON_RECORD(Players);
};

struct LeaderboardRankInfo {
  int32_t Rank = 0;

  JSON_RECORD(Rank);
};

struct LeaderboardGetRankResult {
  /// By player.
  std::optional<RecordMap<LeaderboardRankInfo>> Ranks;

  JSON_RECORD(Ranks);
};

struct LeaderboardScoreInfo {
  // These compare only the scores.
  std::weak_ordering operator<=>(const LeaderboardScoreInfo& other) const {
    return Score <=> other.Score;
  }
  // Consistent with the ordering above: entries with score 50 but different metadata count as
  // equal. That is why the ordering is weak, not strong.
  bool operator==(const LeaderboardScoreInfo& other) const { return Score == other.Score; }

  int32_t Score = 0;
  OptionalText Metadata;

  JSON_RECORD(Score, Metadata);
};

struct LeaderboardGetScoreResult {
  /// By player.
  std::optional<RecordMap<LeaderboardScoreInfo>> Scores;

  JSON_RECORD(Scores);
};

}  // namespace Vantor::TarvoShared
