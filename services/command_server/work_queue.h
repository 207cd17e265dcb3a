#pragma once

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>

namespace Vantor {

/// Runs all work on accounts, one step at a time. After each step the client address with the least
/// recent work is next, and players of one address take turns. So a player with much work delays
/// only himself, and one with many accounts only the clients of his address.
class WorkQueue {
 public:
  /// A step must not throw. It returns true once all is done.
  using Work = std::function<bool()>;

  struct Owner {
    /// Empty for the services' own work.
    std::string Address = {};
    std::string Player = {};
  };

  WorkQueue();
  WorkQueue(const WorkQueue&) = delete;
  WorkQueue& operator=(const WorkQueue&) = delete;
  ~WorkQueue() { Stop(); }

  // From any thread.

  void Add(const Owner& owner, Work work);
  /// For a thread that may block: if the queue is idle, runs the first step on the calling thread,
  /// since waking another one takes as long as most commands.
  void Begin(const Owner& owner, Work work);
  /// Drops all waiting work.
  void Stop();

 private:
  /// Waiting work by owner. Entries are never empty.
  template <class Work>
  struct Turns {
    std::map<std::string, Work> Waiting;
    /// Whose turn it was.
    std::string Last;
  };

  void Run();
  /// Runs the step without the lock.
  bool Do(const std::string& address, const Work& work, std::unique_lock<std::mutex>& lock);
  /// Milliseconds of work done for the address, up to ten; decreases by one each second.
  int64_t GetRecentWork(const std::string& address) const;

  std::mutex mutex_;
  std::condition_variable wake_;
  Turns<Turns<std::deque<Work>>> turns_;
  /// By address: the time on the steady clock at which its recent work has decreased to 0.
  std::map<std::string, int64_t> work_ends_;
  bool is_working_ = false;
  bool is_stopping_ = false;
  std::thread thread_;
};

}  // namespace Vantor
