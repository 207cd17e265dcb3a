/*
 * Refreshes the arena's data in chains of backend fetches, where each reply starts the next fetch
 * and the last one sends `ArenaDataRefreshed`. `Enable` picks the link to start from; later the
 * alarms, the periodic timer and a regained focus enter through `RefreshUnasked`. The leaderboards
 * and the rival reach the public fields by another way, as client events handled in
 * `ObserveEvents`. `Disable` stops timers and observers but leaves `lifetime_` alone, so a chain
 * under way isn't cut off.
 */
#include "player_meta/arena_data_manager.h"

#include "backend/client/connection/tarvo_client.h"
#include "backend/client/connection/tarvo_context.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "game/payloads/menu_payloads.h"
#include "platform/scenes/application.h"
#include "platform/ui/input_field.h"
#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/model/player_model.h"
#include "player_model/rules/arena_rules.h"
#include "player_model/rules/date_time_utils.h"

namespace Vantor {

void ArenaDataManager::Enable() {
  // Reads and clears the flag even if already enabled, so that each login is handled once.
  const bool is_new_login = std::exchange(GameService::Get().TarvoContext->IsNewLogin, false);
  if (std::exchange(is_enabled_, true) && !is_new_login) return;
  // `event_end_time_` still holds the end found by the previous `Enable` or refresh. Before the
  // first one it is `INT64_MAX`, so no event counts as over.
  if (is_new_login) {
    PlayerMetaUtils::PostLogin(lifetime_.Bind([this] {
      PlayerMetaUtils::GetArenaEventLeaderboard(lifetime_.Bind([] { EndRefreshChain(); }));
    }));
  } else if (PlayerMetaUtils::GetTime() >= event_end_time_) {
    // The event ended during a battle. Close it before new wins count for the next event.
    RefreshArenaEventData();
  } else {
    FetchLeaderboardAndRival();
  }
  ObserveEvents();
  // Must follow the check above, since it overwrites `event_end_time_`.
  StartArenaEventTimer();
  StartDailyRivalRefreshTimer();
  StartDailyRivalResetTimer();
}

void ArenaDataManager::Disable() {
  is_enabled_ = false;
  event_end_.Stop();
  rival_refresh_.Stop();
  rival_end_.Stop();
  events_.Clear();
}

void ArenaDataManager::ObserveEvents() {
  // After a new login `Enable` runs without a `Disable` before it. The old observers must go, or
  // each event would be handled twice.
  events_.Clear();
  // Makes a handler that stores the payload in `leaderboard`. A null payload or one of another
  // type empties it, so no outdated list stays.
  const auto keep_in = [](Leaderboard* leaderboard) {
    return [leaderboard](Object* payload) {
      const auto* players = dynamic_cast<Boxed<Leaderboard>*>(payload);
      *leaderboard = players ? players->Value : Leaderboard();
    };
  };
  events_.OnClient(EventId::ArenaEventLeaderboardReceived, keep_in(&EventLeaderboard));
  events_.OnClient(EventId::ArenaEventPreviousLeaderboardReceived,
                   keep_in(&PreviousEventLeaderboard));
  events_.OnClient(EventId::ProcessArenaEventResultsRecieved, [this] { SetRewardsSeen(false); });
  events_.OnClient(
      EventId::DailyRivalOpponentInfoReceived, [this](const DailyRivalOpponentInfo& rival) {
        DailyRivalModel.SetOpponentInfo(rival.Name, rival.AvatarUid, rival.Level, rival.Wins);
        // Keeps an earlier change: a later rival without one doesn't reset it.
        DidPreviousDailyRivalStatusChange |= rival.DidStatusChange;
        StartDailyRivalResetTimer();
      });
  // A rivalry that has ended while the window had no focus is only replaced now.
  events_.OnClient(EventId::ApplicationGainedFocus, [this] {
    if (PlayerMetaUtils::GetPlayer()->DailyRival->IsOver(PlayerMetaUtils::GetTime())) {
      RefreshUnasked();
    }
  });
  events_.OnClient(EventId::ArenaEventRewardsPopupToggled, [this](Object* opened) {
    if (!opened) return;
    SetRewardsSeen(true);
    // Waits for the reply to a running refresh, which may still change the account.
    PlayerCommandUtils::GetClient().CallPotentiallyPostponedAction(
        [] { PlayerMetaUtils::ClaimPreviousArenaEventRewards(); });
  });
}

void ArenaDataManager::SetRewardsSeen(bool are_seen) {
  HasSeenArenaRewards = are_seen;
  SendClientEvent(EventId::ArenaRewardStateChanged);
}

// Timers

void ArenaDataManager::StartArenaEventTimer() {
  const auto event = PlayerMetaUtils::GetArenaEventDetails();
  // Without an event the end is never reached, so `RefreshUnasked` only asks for the rival.
  event_end_time_ = event ? event->EndTime : INT64_MAX;
  if (!event) return;
  // Even if the end is days away: the game may stay open that long.
  event_end_.Start(event_end_time_, [this] { RefreshUnasked(); });
}

void ArenaDataManager::StartDailyRivalRefreshTimer() {
  const int32_t seconds =
      TarvoShared::ConstantUtils::Get(TarvoShared::GameConstants::DAILY_RIVAL_REFRESH_SECS);
  // A constant below 1 turns the periodic refresh off.
  if (seconds < 1) return;
  rival_refresh_.Start(static_cast<float>(seconds), [this] { RefreshUnasked(); });
}

void ArenaDataManager::StartDailyRivalResetTimer() {
  const int64_t end = PlayerMetaUtils::GetDailyRivalEndTimestamp();
  // With less than a second left, no alarm is set. An ended rivalry would otherwise ring at once,
  // and each reply that still brings it would start the next refresh.
  if (end - PlayerMetaUtils::GetTime() < 1000) return;
  rival_end_.Start(end, [this] { RefreshUnasked(); });
}

void ArenaDataManager::RefreshUnasked() {
  if (InputField::IsAnyFocused() || PlayerCommandUtils::GetClient().IsBlocked()) {
    // Tries again every half second. This takes over the periodic timer, which is started anew
    // below once the refresh can run.
    return rival_refresh_.Start(0.5F, [this] { RefreshUnasked(); });
  }
  StartDailyRivalRefreshTimer();
  if (PlayerMetaUtils::GetTime() < event_end_time_) return RefreshDailyRivalInfo();
  RefreshArenaEventData();
  // Looks the event up again. With the old end kept, every later refresh would take this path.
  StartArenaEventTimer();
}

// The chain of fetches

void ArenaDataManager::RefreshArenaEventData() {
  // The order matters: the event is closed first, then its final leaderboard is fetched as the
  // previous one, then the current one.
  PlayerMetaUtils::ProcessArenaEvent(lifetime_.Bind([this] {
    PlayerMetaUtils::GetPreviousArenaEventLeaderboard(
        lifetime_.Bind([this] { FetchLeaderboardAndRival(); }));
  }));
}

void ArenaDataManager::FetchLeaderboardAndRival() {
  PlayerMetaUtils::GetArenaEventLeaderboard(lifetime_.Bind([this] {
    constexpr int64_t kHour = 3'600'000;
    const int64_t now = PlayerMetaUtils::GetTime();
    // Fetched at 10:00, the rival isn't due at 10:40 unless the rivalry is over. The initial 0
    // makes the first fetch due.
    const bool is_due =
        now - last_rival_fetch_ > kHour || PlayerMetaUtils::GetPlayer()->DailyRival->IsOver(now);
    is_due ? RefreshDailyRivalInfo() : EndRefreshChain();
  }));
}

void ArenaDataManager::RefreshDailyRivalInfo() {
  // The chain still ends with its event. `last_rival_fetch_` stays as it was, so the skipped fetch
  // doesn't count towards the hour.
  if (!Application::IsFocused()) return EndRefreshChain();
  // The time of asking counts, not that of the reply.
  last_rival_fetch_ = PlayerMetaUtils::GetTime();
  PlayerMetaUtils::GetDailyRivalOpponent(lifetime_.Bind([] { EndRefreshChain(); }));
}

void ArenaDataManager::EndRefreshChain() { SendClientEvent(EventId::ArenaDataRefreshed); }

}  // namespace Vantor
