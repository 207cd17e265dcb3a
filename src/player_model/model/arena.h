#pragma once

#include <algorithm>
#include <cstdint>

#include "player_model/model/battle_stats.h"
#include "player_model/model/character_data.h"
#include "player_model/model/loot.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

/// The rewards of a finished arena event, until the player claims them.
struct ArenaEventResults {
  OptionalText EventId;
  std::optional<RecordList<Loot>> RankRewards;
  /// Milestones that the player reached but did not claim in time.
  std::optional<TextList> MilestoneRewards;
  int32_t FinalRank = 0;
  int32_t FinalScore = 0;
  std::optional<TextMap<int32_t>> Rewards;

  JSON_RECORD(EventId, RankRewards, MilestoneRewards, FinalRank, FinalScore, Rewards);
};

class Arena {
 public:
  /// The number of recent matches that determine the favourite character.
  static constexpr int MATCH_COUNT_FAVORITE_CHARACTER = 10;
  static constexpr int ARENA_CHARACTERS_COUNT = 3;

  /// Never below 0.
  int32_t GetRating() const { return std::max(rating_, 0); }
  void SetRating(int32_t rating) { rating_ = rating; }

  int32_t GetWinStreak() const { return DidWin ? Streak : 0; }
  int32_t GetLossStreak() const { return DidWin ? 0 : Streak; }
  /// The characters of the last match; none before the first one.
  TextList GetLastUsedCharacters() const;

  void IncrementWins(int32_t count = 1);
  /// Adds the characters of a match to the history, and updates the favourite character.
  void SetLastUsedCharacters(const TextList& characters);

  /// Matches won or lost in a row, up to `PVP_RATING_MAX_STREAK`.
  int32_t Streak = 0;
  bool DidWin = false;
  bool DidCompleteFUE = false;
  /// Milestones that were claimed in the current event.
  TextList MilestoneRewards;
  int32_t EventWins = 0;
  int64_t TotalLifetimeWins = 0;
  OptionalText FavoriteCharacterUid;
  /// Oldest first.
  TextList LastCharactersUsedHistory;
  int64_t TimeRatingConsolidated = 0;
  /// Null when there is nothing to claim.
  std::shared_ptr<ArenaEventResults> PreviousEventResults;

  JSON_RECORD(Property<&Arena::GetRating, &Arena::SetRating>("rating"), Streak, DidWin,
              DidCompleteFUE, MilestoneRewards, EventWins, TotalLifetimeWins, FavoriteCharacterUid,
              LastCharactersUsedHistory, TimeRatingConsolidated, PreviousEventResults);

 private:
  int32_t rating_ = 0;
};

/// The player's rival of the day, chosen by the backend.
struct DailyRival {
  /// Whether the reward for the previous rivalry waits to be claimed. A draw is rewarded, too.
  bool HasReward() const {
    return (PreviousStatus == 1 || PreviousStatus == 2) &&
           LastClaimedRewardTimestamp < PreviousVictoryTimestamp;
  }
  void IncrementWins() { Wins++; }
  /// Whether the rivalry has ended, and must be decided and replaced.
  bool IsOver(int64_t now) const { return DailyRivalId && now >= EndTimestamp; }

  OptionalText DailyRivalId;
  int64_t Timestamp = 0;
  int64_t EndTimestamp = 0;
  int64_t PreviousTimestamp = 0;
  int64_t PreviousVictoryTimestamp = 0;
  int32_t PreviousOpponentWins = 0;
  int32_t PreviousWins = 0;
  int32_t Wins = 0;
  /// 1: the player won; 2: it was a draw; 3: the player lost.
  int32_t PreviousStatus = 0;
  int64_t LastClaimedRewardTimestamp = 0;
  int32_t Reward = 0;
  int32_t NextReward = 0;

  JSON_RECORD(DailyRivalId, Timestamp, EndTimestamp, PreviousTimestamp, PreviousVictoryTimestamp,
              PreviousOpponentWins, PreviousWins, Wins, PreviousStatus, LastClaimedRewardTimestamp,
              Reward, NextReward);
};

struct ArenaBattleResult {
  bool DidWin = false;
  int32_t Score = 0;
  OptionalText RoomName;
  std::optional<RecordList<BattlePlayerStats>> Opponents;
  std::optional<RecordList<CharacterData>> Characters;
  bool IsBotMatch = false;
  bool HasHeroRivalry = false;
  bool Consumed = true;
  bool Finalized = true;
  int64_t StartTime = 0;

  JSON_RECORD(DidWin, Score, RoomName, Opponents, Characters, IsBotMatch, HasHeroRivalry, Consumed,
              Finalized, StartTime);
};

}  // namespace Vantor::TarvoShared
