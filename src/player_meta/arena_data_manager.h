#pragma once

#include <cstdint>

#include "game/event_observers.h"
#include "platform/system/lifetime.h"
#include "player_meta/backend_alarm.h"
#include "player_meta/daily_rival_model.h"
#include "player_model/model/record_fields.h"

namespace Vantor {

namespace TarvoShared {
struct PlayerLeaderboardData;
}

/// Keeps the arena's data for the home's screens current: leaderboards, the end of an event, the
/// daily rival. A successful refresh sends `ArenaDataRefreshed`. `Disable` keeps the data.
class ArenaDataManager {
 public:
  using Leaderboard = TarvoShared::RecordList<TarvoShared::PlayerLeaderboardData>;

  // Called when the home is entered and left. Repeated calls are ignored, except for the first
  // `Enable` after a login.
  void Enable();
  void Disable();

  /// Whether the player has seen the rewards of the previous event.
  bool HasSeenArenaRewards = false;
  Leaderboard EventLeaderboard;
  Leaderboard PreviousEventLeaderboard;
  struct DailyRivalModel DailyRivalModel;
  bool DidPreviousDailyRivalStatusChange = false;

 private:
  void ObserveEvents();
  void SetRewardsSeen(bool are_seen);
  void StartArenaEventTimer();
  void StartDailyRivalRefreshTimer();
  void StartDailyRivalResetTimer();
  /// Refreshes outdated data once no blocking command is running and no text field is edited: the
  /// refresh disables input, which would end the edit.
  void RefreshUnasked();
  /// Closes an event that is over. Fetches its leaderboard, the current one and, if due, the rival.
  void RefreshArenaEventData();
  /// Fetches the rival only if `last_rival_fetch_` is over an hour ago, or the rivalry has ended.
  void FetchLeaderboardAndRival();
  /// Fetches nothing while the window has no focus.
  void RefreshDailyRivalInfo();
  static void EndRefreshChain();

  bool is_enabled_ = false;
  /// End of the event that `StartArenaEventTimer` last found, in milliseconds since 1970.
  int64_t event_end_time_ = INT64_MAX;
  /// Milliseconds since 1970; 0 until `RefreshDailyRivalInfo` first fetches.
  int64_t last_rival_fetch_ = 0;
  BackendAlarm event_end_;
  BackendAlarm rival_end_;
  TrueTimer rival_refresh_;
  EventObservers events_;
  Lifetime lifetime_;
};

}  // namespace Vantor
