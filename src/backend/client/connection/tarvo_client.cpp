#include "backend/client/connection/tarvo_client.h"

#include <algorithm>
#include <utility>

#include "backend/client/connection/tarvo_context.h"
#include "backend/client/connection/tarvo_helper.h"
#include "backend/client/request_queue.h"
#include "content/configs/settings.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "platform/scenes/behaviour.h"
#include "platform/system/clock.h"

namespace Vantor {

TarvoClient::TarvoClient() {
  events_.OnClient(EventId::ApplicationQuit, [this] {
    if (!is_logged_in_) return;
    request_queue_->Flush();
    FlushLog();
  });
  // A routine goes on when the host has stopped its clocks after a crash.
  frames_ = OwnedRoutine(Service::GetRoutineFactory().StartRoutine(Run()));
}

TarvoClient::~TarvoClient() { CancelAll(); }

TarvoClient* TarvoClient::GetInstance() {
  return GameService::HasInstance() ? GameService::Get().TarvoClient.Get() : nullptr;
}

void TarvoClient::CancelAll() {
  is_initialized_ = is_auth_updated_ = is_logged_in_ = false;
  should_prevent_calls_ = is_cancelled_ = true;
  for (const auto& queue : {director_queue_, request_queue_, log_queue_, metric_queue_}) {
    if (queue) queue->Dispose();
  }
}

const TarvoClient::Login& TarvoClient::GetLogin() const {
  if (!is_logged_in_) throw ArgumentException("Player is not loaded");
  return login_;
}

void TarvoClient::UpdatePlayerModel(std::shared_ptr<TarvoShared::PlayerModel> player) {
  login_.Player = std::move(player);
}

Routine TarvoClient::Run() {
  co_await NextFrame();
  if (!is_cancelled_) AskDirector();
  double last_time = Clock::GetPreciseRealTime();
  while (true) {
    co_await NextFrame();
    if (is_cancelled_) co_return;
    UpdateCrashLog();
    const double now = Clock::GetPreciseRealTime();
    const std::chrono::duration<double> dt(now - std::exchange(last_time, now));
    try {
      AdvanceQueues(std::chrono::round<std::chrono::milliseconds>(dt));
    } catch (const std::exception&) {
      Debug::LogException(std::current_exception());
    }
  }
}

void TarvoClient::AdvanceQueues(Corvane::Tarvo::TimeSpan delta) {
  for (const auto& queue : {director_queue_, request_queue_, log_queue_, metric_queue_}) {
    if (queue) queue->AdvanceTime(delta);
  }
  if (is_initialized_) matchmaking_scheduler_.AdvanceTime(delta);
}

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
  Debug::LogException(error);
  if (IsNotLoggedIn(error) && !Settings::GetInstance().IsHeadlessServer) {
    SendClientEvent(EventId::AlertReloadButtonClicked);
  } else {
    Debug::LogInfo("Show Reload Dialog");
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
  // At least once: the start-up holds the input too, and the dialog must be pressed.
  const size_t count = std::max<size_t>(std::exchange(blocking_commands_, {}).size(), 1);
  for (size_t i = 0; i < count; i++) TarvoHelper::EnableInput();
}

void TarvoClient::DelayCrash(const std::exception_ptr& crash) {
  if (crash_) return;
  crash_ = crash;
  crash_time_ = 0;
  if (!CanLog()) return;
  crash_time_ = Clock::GetRealTime() + CRASH_DELAY_MAX;
  const std::string& player_id = GameService::Get().TarvoContext->PlayerId;
  const std::string message = Format("[PlayerId:{0}] Crash Requested", player_id);
  log_queue_->CallCommand(
      LogCommand("ERROR", "ClientLog", message).SetCallback([this](CommandCallResult&) {
        crash_time_ = 0;
      }),
      DateTime());
}

void TarvoClient::UpdateCrashLog() {
  if (crash_ && Clock::GetRealTime() >= crash_time_) {
    std::rethrow_exception(std::exchange(crash_, nullptr));
  }
}

}  // namespace Vantor
