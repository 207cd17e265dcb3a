#pragma once

#include <cstdint>

#include "player_model/model/arena.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

/// Answers "player.arena.getDailyRivalOpponent".
struct GetDailyRivalOpponentResults {
  /// Missing or empty when there is no rival.
  OptionalText PlayerUid;
  OptionalText PlayerName;
  OptionalText AvatarUid;
  int32_t Level = 0;
  int32_t Wins = 0;
  std::shared_ptr<struct DailyRival> DailyRival;
  bool DidBeatDailyRival = false;
  bool PreviousStatusChanged = false;

  JSON_RECORD(PlayerUid, PlayerName, AvatarUid, Level, Wins, DailyRival, DidBeatDailyRival,
              PreviousStatusChanged);
};

/// Answers "player.arena.claimDailyRival".
struct ClaimDailyRivalRewardResults {
  /// How many of the item `DAILY_RIVAL_REWARD_UID` the player has received.
  int32_t Rewards = 0;
  std::shared_ptr<struct DailyRival> DailyRival;
  bool DidBeatDailyRival = false;

  JSON_RECORD(Rewards, DailyRival, DidBeatDailyRival);
};

}  // namespace Vantor::TarvoShared
