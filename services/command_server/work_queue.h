#pragma once

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

#include "platform/system/subscription.h"

namespace Vantor {

/// Runs all work that uses accounts, one step at a time. Client addresses that have caused the
/// least work recently come first, and players of the same address take turns. So a player who
/// sends many commands mainly delays players of the same address.
class WorkQueue {
 public:
  /// One step of work. Returns true when the work is finished. Must not throw.
  using Work = std::function<bool()>;

  struct Owner {
    /// Empty for internal work of the services.
    std::string Address = {};
    std::string Player = {};
  };

  WorkQueue();
  WorkQueue(const WorkQueue&) = delete;
  WorkQueue& operator=(const WorkQueue&) = delete;
  ~WorkQueue() { Stop(); }

  // `Add` and `Begin` can be called on any thread.

  void Add(const Owner& owner, Work work);
  /// Like `Add`, but if the queue is idle, runs the first step on the calling thread. This avoids a
  /// thread switch, which takes as long as most commands. Only call it on threads that may block.
  ///
  /// When the subscription ends, the work is removed from the queue. A running step is completed.
  /// End the subscription before the queue is destroyed.
  Pellix::Subscription Begin(const Owner& owner, Work work);
  /// Discards all waiting work. Waits for a running step, unless `Begin` runs it on its caller's
  /// thread.
  void Stop();

 private:
  /// Shared, because work can be removed while its step is running.
  using SharedWork = std::shared_ptr<const Work>;
  /// Waiting work by client address, or by player. Those without work have no entry.
  template <class Work>
  struct Turns {
    std::map<std::string, Work> Waiting;
    /// The address or player that had the last turn.
    std::string Last;
  };

  void Run();
  /// Does nothing if the work was already removed. Must be called while `mutex_` is locked.
  void Remove(const Owner& owner, const SharedWork& work);
  /// Runs one step, during which the lock is released. Returns whether the work is finished.
  bool Do(const std::string& address, const Work& work, std::unique_lock<std::mutex>& lock);
  /// The CPU time that the address has used recently, in milliseconds. It is at most 10 ms, and
  /// decreases by 1 ms each second.
  int64_t GetRecentWork(const std::string& address) const;

  std::mutex mutex_;
  std::condition_variable wake_;
  Turns<Turns<std::deque<SharedWork>>> turns_;
  /// For each address, when its recent work is forgotten, in milliseconds of the steady clock.
  std::map<std::string, int64_t> work_ends_;
  bool is_working_ = false;
  bool is_stopping_ = false;
  std::thread thread_;
};

}  // namespace Vantor
