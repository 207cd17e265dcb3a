/*
 * Searches for an opponent by polling the backend. `FindMatch` schedules the first poll,
 * `CallFindMatch` sends the command, and `OnPlayerMatchResult` either schedules the next poll or
 * ends the search. Cancelling uses the same command with a flag, so the backend has the last word
 * on whether a match was made. Scheduled polls and command callbacks hold a shared pointer to the
 * controller, which therefore must be owned by a `std::shared_ptr`.
 */
#include "backend/client/connection/matchmaking_controller.h"

#include <utility>

#include "analytics/analytics.h"
#include "backend/args/arena_args.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/client/request_queue.h"
#include "backend/results/battle_results.h"
#include "content/configs/settings.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "platform/system/clock.h"
#include "player_model/model/player_model.h"

namespace Vantor {

using TarvoShared::FindMatchResult;

static int64_t GetUnixSeconds() { return Clock::GetUtcNow().ToUnixSeconds(); }

MatchmakingController::MatchmakingController(Search search)
    : search_(std::move(search)),
      queue_(GameService::Get().TarvoClient->GetRequestQueue()),
      region_(Settings::GetInstance().RelaySelectedRegion) {}

void MatchmakingController::FindMatch() {
  is_cancelled_ = did_get_match_ = is_long_match_time_logged_ = false;
  match_request_id_ = Clock::GetLocalNow().GetMillisecond();
  time_started_ = GetUnixSeconds();
  ScheduleFindMatch(0);
}

// Sends nothing itself: the flag travels with the next scheduled poll. If the backend has found a
// match by then, the answer is still handled as a match.
void MatchmakingController::Cancel() {
  is_cancelled_ = true;
  LogRequestInfo("RequestToCancel");
}

// Unlike `Cancel`, drops the scheduled poll and tells the backend at once. The callback keeps the
// controller alive until the answer is handled.
void MatchmakingController::Cleanup() {
  is_cancelled_ = true;
  LogRequestInfo("Cleanup");
  CancelScheduledPoll();
  CallFindMatch();
}

// The next two functions use the `TarvoClient`, which exists until the queue is disposed.

void MatchmakingController::ScheduleFindMatch(int interval) {
  if (queue_->IsDisposed()) return;
  // Only the latest id is stored, so an older poll must be cancelled before its id is overwritten;
  // otherwise two chains of polls could run.
  CancelScheduledPoll();
  find_match_id_ = GameService::Get().TarvoClient->GetScheduler().Schedule(
      std::chrono::seconds(interval), [self = shared_from_this()] { self->CallFindMatch(); });
  time_last_scheduled_ = GetUnixSeconds();
}

void MatchmakingController::CancelScheduledPoll() {
  if (!queue_->IsDisposed()) GameService::Get().TarvoClient->GetScheduler().Cancel(find_match_id_);
}

void MatchmakingController::CallFindMatch() {
  if (queue_->IsDisposed()) return;
  SendClientEvent(EventId::MatchSearched);
  TarvoShared::FindMatchArgs args;
  args.PlayerId = queue_->GetPlayerId();
  args.Players = search_.Players;
  args.Characters.emplace(search_.Characters.begin(), search_.Characters.end());
  // An empty squad is left out of the arguments altogether.
  if (!search_.Squad.empty()) args.Squad = search_.Squad;
  args.MapId = search_.MapId;
  args.ShouldCancel = is_cancelled_;
  args.MatchRequestID = match_request_id_;
  args.Region = region_;
  // Without a `GetPing` function the ping is reported as 0.
  args.Ping = search_.GetPing ? search_.GetPing(region_) : 0;
  queue_->Flush();
  queue_->CallCommand(CommandDescriptor()
                          .SetCommandName("player.findMatch")
                          .SetArgs(std::move(args))
                          .SetCallback(std::bind_front(&MatchmakingController::OnPlayerMatchResult,
                                                       shared_from_this())));
}

void MatchmakingController::OnPlayerMatchResult(CommandCallResult& result) {
  // A poll sent before the match was found may be answered after it; handling that answer could
  // report a second match.
  if (did_get_match_) return;
  // Throws if the command has failed, which stops the queue and shows a dialog.
  const auto answer = result.Consume<FindMatchResult>();
  // Comes before the check for an empty answer, so that a search which gets only empty answers is
  // logged as too long too.
  CheckAndLogTooLongToMatch();
  if (!answer) {
    // Without another poll the player would wait for ever, and could not even cancel.
    ScheduleFindMatch(FIND_MATCH_INTERVAL);
    return;
  }
  // The model is updated before the listeners run, so they already find the new one.
  if (answer->PlayerModel) GameService::Get().TarvoClient->UpdatePlayerModel(answer->PlayerModel);
  count_ = answer->Count;
  // Checked before `WasCancelled`: a room means that the match exists, even if the player has
  // asked to cancel.
  if (answer->RoomId) {
    OnMatchFound(*answer);
    return;
  }
  if (search_.OnGetMatchResult) search_.OnGetMatchResult(*answer);
  if (!answer->WasCancelled && answer->WaitTime < 1) {
    ScheduleFindMatch(FIND_MATCH_INTERVAL);
  } else {
    LogRequestInfo("WasCancelled");
    CancelScheduledPoll();
  }
}

void MatchmakingController::OnMatchFound(const FindMatchResult& match) {
  // Set before `OnMatch` runs, so answers that come in later are ignored.
  did_get_match_ = true;
  CancelScheduledPoll();
  Debug::LogInfoFormat(
      "Got a match: {0}, Count: {1}, Opponent: {2} IsBotMatch: {3}, BotLevel: {4}, "
      "matchRequestID: {5}",
      TarvoShared::View(match.RoomId), match.Count,
      match.OpponentInfo ? TarvoShared::View(match.OpponentInfo->OpponentName) : "",
      match.IsBotMatch, match.BotLevel, match_request_id_);
  // Called without a check, so a `Search` must provide `OnMatch`, whereas `GetPing` and
  // `OnGetMatchResult` may be empty.
  search_.OnMatch(match);
  Analytics::LogMissionFueEvent(4, "opponent_found");
}

void MatchmakingController::LogRequestInfo(std::string_view message_type) const {
  const int64_t now = GetUnixSeconds();
  Debug::LogInfoFormat(
      "{0} playerId={1},matchRequestId={2},isCancelled={3},findMatchId={4},"
      "timeSinceMatchRequestStarted={5},timeSinceMatchRequestScheduled={6}",
      message_type, queue_->GetPlayerId(), match_request_id_, is_cancelled_, find_match_id_,
      now - time_started_, now - time_last_scheduled_);
}

void MatchmakingController::CheckAndLogTooLongToMatch() {
  const int64_t elapsed = GetUnixSeconds() - time_started_;
  // Up to the limit, the short circuit leaves the flag alone. The first answer beyond it finds
  // false, sets true and logs; later ones find true and return. `FindMatch` resets the flag, so
  // there is at most one warning per search.
  if (elapsed <= TOO_LONG_TO_MATCH || std::exchange(is_long_match_time_logged_, true)) return;
  Debug::LogWarningFormat(
      "TooLongToMatchmake playerId={0},matchRequestId={1},timeSinceMatchRequested={2}",
      queue_->GetPlayerId(), match_request_id_, elapsed);
}

}  // namespace Vantor
