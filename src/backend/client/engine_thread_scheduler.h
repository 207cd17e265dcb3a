#pragma once

#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <utility>

#include "platform/scenes/routine.h"

namespace Corvane::Tarvo::inline Client {

/// Runs other threads' actions on the thread that created it, once a frame. For programs that use a
/// queue from several threads, unlike the game.
class EngineThreadScheduler {
 public:
  using Action = std::function<void()>;

  explicit EngineThreadScheduler(Pellix::Behaviour& host);

  /// Can be called on any thread; on the owning one the action runs at once. Throws
  /// `InvalidOperationException` after `Dispose`.
  void QueueAction(Action action);
  /// Drops the queued actions.
  void Dispose();

 private:
  Pellix::Routine Process();

  const std::thread::id owning_thread_ = std::this_thread::get_id();
  std::recursive_mutex mutex_;
  std::deque<Action> actions_;
  bool is_disposed_ = false;
  Pellix::OwnedRoutine routine_;
};

class EngineSynchronizationContext : public EngineThreadScheduler {
 public:
  using EngineThreadScheduler::EngineThreadScheduler;

  void Post(Action action) { QueueAction(std::move(action)); }
  /// Returns when the action has run, or has been dropped.
  void Send(Action action);
};

namespace ThreadUtils {

/// Makes `callback` callable on any thread; returns it unchanged if `context` is null.
template <class T>
std::function<void(T)> SyncContextCallback(EngineSynchronizationContext* context,
                                           std::function<void(T)> callback) {
  if (!context) return callback;
  return [=](T value) { context->Post([=] { callback(value); }); };
}

}  // namespace ThreadUtils
}  // namespace Corvane::Tarvo::inline Client
