#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>

namespace Vantor {

/// Does all that has to do with accounts, one thing at a time. Each owner of work gets one step
/// done before it is the next one's turn, so who has much to do delays only himself.
class WorkQueue {
 public:
  /// A step must not throw. It returns true once all is done.
  using Work = std::function<bool()>;

  WorkQueue();
  WorkQueue(const WorkQueue&) = delete;
  WorkQueue& operator=(const WorkQueue&) = delete;
  ~WorkQueue() { Stop(); }

  // From any thread.

  void Add(const std::string& owner, Work work);
  /// For a thread that may be kept waiting: if nothing else is to be done, the first step is done
  /// at once. To wake another thread takes as long as most commands.
  void Begin(const std::string& owner, Work work);
  /// What waits is not done any more.
  void Stop();

 private:
  void Run();
  /// Without the lock.
  bool Do(const Work& work, std::unique_lock<std::mutex>& lock);

  std::mutex mutex_;
  std::condition_variable wake_;
  /// By owner. There is none without work.
  std::map<std::string, std::deque<Work>> waiting_;
  bool is_working_ = false;
  bool is_stopping_ = false;
  std::thread thread_;
};

}  // namespace Vantor
