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

/// Does all that has to do with accounts, one thing at a time. After each step it is the turn of
/// another address: the one that has had the least work done of late. Players of one address take
/// turns. So who has much to do delays only himself, and who has many accounts only his household.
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
  bool Do(const std::string& address, const Work& work, std::unique_lock<std::mutex>& lock);
  /// Milliseconds of work that was done for the address, up to ten; each second takes one away.
  int64_t GetRecentWork(const std::string& address) const;

  std::mutex mutex_;
  std::condition_variable wake_;
  Turns<Turns<std::deque<Work>>> turns_;
  /// By address: when nothing is left of its recent work, by the steady clock.
  std::map<std::string, int64_t> work_ends_;
  bool is_working_ = false;
  bool is_stopping_ = false;
  std::thread thread_;
};

}  // namespace Vantor
