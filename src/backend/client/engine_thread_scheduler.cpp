#include "backend/client/engine_thread_scheduler.h"

#include <future>
#include <memory>

#include "core/logging/debug.h"
#include "platform/scenes/behaviour.h"

namespace Corvane::Tarvo::inline Client {

EngineThreadScheduler::EngineThreadScheduler(Pellix::Behaviour& host)
    : routine_(host.StartRoutine(Process())) {}

void EngineThreadScheduler::QueueAction(Action action) {
  const std::lock_guard lock(mutex_);
  if (is_disposed_) throw Pellix::InvalidOperationException("EngineThreadScheduler is disposed");
  if (std::this_thread::get_id() == owning_thread_) {
    action();
  } else {
    actions_.push_back(std::move(action));
  }
}

void EngineThreadScheduler::Dispose() {
  const std::lock_guard lock(mutex_);
  is_disposed_ = true;
  actions_.clear();
}

Pellix::Routine EngineThreadScheduler::Process() {
  while (true) {
    co_await Pellix::NextFrame();
    try {
      const std::lock_guard lock(mutex_);
      while (!actions_.empty()) {
        const Action action = std::move(actions_.front());
        actions_.pop_front();
        action();
      }
    } catch (const std::exception&) {
      Debug::LogException(std::current_exception());
    }
  }
}

void EngineSynchronizationContext::Send(Action action) {
  // The promise is destroyed with the action, whether that ran or not, and so ends the wait.
  auto promise = std::make_shared<std::promise<void>>();
  const std::future<void> gone = promise->get_future();
  QueueAction([action = std::move(action), promise = std::move(promise)] { action(); });
  gone.wait();
}

}  // namespace Corvane::Tarvo::inline Client
