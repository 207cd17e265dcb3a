#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>

namespace Vantor {

/// Does all that has to do with accounts, one thing at a time. Addresses take turns, and so do the
/// players of one address. After each step it is the next one's turn: who has much to do delays
/// only himself, and who has many accounts only his household.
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
  /// For a thread that may be kept waiting: if nothing else is to be done, the first step is done
  /// at once. To wake another thread takes as long as most commands.
  void Begin(const Owner& owner, Work work);
  /// What waits is not done any more.
  void Stop();

 private:
  /// What waits, by whose it is. There is no entry without work.
  template <class Work>
  struct Turns {
    std::map<std::string, Work> Waiting;
    /// Whose turn it was.
    std::string Last;
  };

  void Run();
  /// Without the lock.
  bool Do(const Work& work, std::unique_lock<std::mutex>& lock);

  std::mutex mutex_;
  std::condition_variable wake_;
  Turns<Turns<std::deque<Work>>> turns_;
  bool is_working_ = false;
  bool is_stopping_ = false;
  std::thread thread_;
};

}  // namespace Vantor
