/*
 * Drives the connection frame by frame and handles its failures. `Run` waits for the host lookup,
 * asks the director, and then in each frame advances the queues, updates the input lock and the
 * outage notice, and runs postponed actions. A failure sets `should_prevent_calls_`, which is not
 * cleared again, so a new connection needs a new client.
 */
#include "backend/client/connection/tarvo_client.h"

#include <algorithm>
#include <utility>

#include "backend/client/connection/tarvo_context.h"
#include "backend/client/request_queue.h"
#include "content/configs/joined_host.h"
#include "content/configs/settings.h"
#include "core/logging/debug.h"
#include "core/web/iweb_manager.h"
#include "game/game_service.h"
#include "game/tarvo_helper.h"
#include "platform/scenes/application.h"
#include "platform/scenes/behaviour.h"
#include "platform/system/clock.h"

namespace Vantor {

TarvoClient::TarvoClient() {
  events_.OnClient(EventId::ApplicationQuit, [this] {
    if (!IsLoggedIn()) return;
    request_queue_->Flush();
    FlushLog();
  });
  // `end_` and `frames_` are the last members, so they are destroyed first, while the state that
  // their callbacks use still exists.
  end_ = Application::BeforeEnd([this] { return HasSentEverything(); });
  // Unlike timers, a routine also runs during a reload, which disables the engine.
  frames_ = OwnedRoutine(Service::GetRoutineFactory().StartRoutine(Run()));
}

TarvoClient::~TarvoClient() { CancelAll(); }

TarvoClient* TarvoClient::GetInstance() {
  return GameService::HasInstance() ? GameService::Get().TarvoClient.Get() : nullptr;
}

// Before the login, or after a failure, the commands count as nothing to wait for. `CanLog`
// implies that the director has answered, so `log_queue_` is set where it is used. Unsent metrics
// don't delay the end.
bool TarvoClient::HasSentEverything() const {
  const bool can_call = IsLoggedIn() && !should_prevent_calls_;
  const bool has_more = can_call && (request_queue_->IsSending() || !postponed_actions_.empty());
  return !has_more && !(CanLog() && log_queue_->IsSending());
}

void TarvoClient::CancelAll() {
  // The lowest stage, so `IsInitialized`, `IsAuthUpdated` and `IsLoggedIn` all turn false at once,
  // and `Run` ends at its next check.
  stage_ = Stage::Cancelled;
  should_prevent_calls_ = true;
  for (const auto& queue : {director_queue_, request_queue_, log_queue_, metric_queue_}) {
    if (queue) queue->Dispose();
  }
}

const TarvoClient::Login& TarvoClient::GetLogin() const {
  if (!IsLoggedIn()) throw ArgumentException("Player is not loaded");
  return login_;
}

void TarvoClient::UpdatePlayerModel(std::shared_ptr<TarvoShared::PlayerModel> player) {
  login_.Player = std::move(player);
}

Routine TarvoClient::Run() {
  co_await NextFrame();
  const HostLookup host = JoinedHost::LookUp();
  while (!host.IsDone()) {
    co_await NextFrame();
  }
  if (stage_ == Stage::Cancelled) co_return;
  if (JoinedHost::Settle(host)) {
    AskDirector();
  } else {
    OnDirectorError(std::make_exception_ptr(Corvane::Tarvo::ServerNotReachableException(
        "Nobody knows the host of " + Settings::GetInstance().TarvoServer)));
  }
  // Taken after the lookup, so that the wait for the host doesn't count as a first long frame.
  double last_time = Clock::GetPreciseRealTime();
  while (true) {
    co_await NextFrame();
    if (stage_ == Stage::Cancelled) co_return;
    const double now = Clock::GetPreciseRealTime();
    // `exchange` returns the previous time while storing the new one: 12.48 followed by 12.50
    // gives 20 ms.
    const std::chrono::duration<double> dt(now - std::exchange(last_time, now));
    // An exception costs the remaining steps of this frame, but the routine goes on with the next
    // one.
    try {
      AdvanceQueues(std::chrono::round<std::chrono::milliseconds>(dt));
      MeasureSilence(dt.count());
      ShowState();
      RunPostponedActions();
    } catch (const std::exception&) {
      Debug::LogException(std::current_exception());
    }
  }
}

void TarvoClient::AdvanceQueues(Corvane::Tarvo::TimeSpan delta) {
  // The list holds copies of the pointers. Queues built during the loop get their first time in
  // the next frame.
  for (const auto& queue : {director_queue_, request_queue_, log_queue_, metric_queue_}) {
    if (queue) queue->AdvanceTime(delta);
  }
  if (IsInitialized()) matchmaking_scheduler_.AdvanceTime(delta);
}

void TarvoClient::MeasureSilence(double seconds) {
  const auto is_waiting = [](const auto& queue) { return queue && queue->IsSending(); };
  // The log queues are left out, so a slow logger alone cannot raise the notice.
  if (should_prevent_calls_ || !(is_waiting(director_queue_) || is_waiting(request_queue_) ||
                                 Service::GetWebManager()->IsPlayerWaitingInVain())) {
    silence_ = 0;
  } else {
    // After the machine was asleep, a frame may last for hours, in which nobody has waited.
    silence_ += std::min(seconds, 1.0);
  }
}

void TarvoClient::ShowState() {
  if (Settings::GetInstance().IsHeadlessServer) return;
  // Seconds. Most answers take much less than one.
  constexpr double kPatience = 6;
  const bool is_silent = silence_ >= kPatience;
  // After `kPatience` a notice covers all buttons, except in a fight, which needs no answers.
  const bool holds_input = IsBlocked() && !is_silent;
  // Stores the new state and compares it with the old one, so the helper is called once per
  // change. With a blocking command unanswered, input is held at 5.9 seconds of silence and
  // released at 6.
  if (std::exchange(is_input_held_, holds_input) != holds_input) {
    holds_input ? TarvoHelper::DisableInput() : TarvoHelper::EnableInput();
  }
  if (!is_silent || TarvoHelper::IsFighting()) {
    outage_.reset();
  } else if (!outage_) {
    outage_ = TarvoHelper::ShowOutage();
  }
}

// The type of a stored exception can be found only by throwing it again. The pointer must not be
// null.
static bool IsNotLoggedIn(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const Corvane::Tarvo::NotLoggedInException&) {
    return true;
  } catch (const std::exception&) {
    return false;
  }
}

void TarvoClient::OnRequestQueueError(const std::exception_ptr& error) {
  should_prevent_calls_ = true;
  if (IsNotLoggedIn(error) && !Settings::GetInstance().IsHeadlessServer) {
    Debug::LogException(error);
    SendClientEvent(EventId::AlertReloadButtonClicked);
  } else {
    Debug::LogInfo("Show Reload Dialog");
    // Frees the input before the dialog opens, since a failed connection no longer counts as
    // blocked.
    PreventCalls();
    TarvoHelper::ShowExceptionDialog("", error);
  }
}

void TarvoClient::OnDirectorError(const std::exception_ptr& error) {
  Debug::LogException(error);
  PreventCalls();
  TarvoHelper::ShowDirectorError(error);
}

void TarvoClient::PreventCalls() {
  should_prevent_calls_ = true;
  ShowState();
}

}  // namespace Vantor
