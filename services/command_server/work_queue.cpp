#include "services/command_server/work_queue.h"

#include <utility>

namespace Vantor {

WorkQueue::WorkQueue() : thread_(&WorkQueue::Run, this) {}

void WorkQueue::Stop() {
  if (!thread_.joinable()) return;
  {
    const std::lock_guard lock(mutex_);
    is_stopping_ = true;
  }
  wake_.notify_one();
  thread_.join();
}

void WorkQueue::Add(const std::string& owner, Work work) {
  {
    const std::lock_guard lock(mutex_);
    waiting_[owner].push_back(std::move(work));
  }
  wake_.notify_one();
}

void WorkQueue::Begin(const std::string& owner, Work work) {
  std::unique_lock lock(mutex_);
  const bool is_done = !is_working_ && waiting_.empty() && Do(work, lock);
  if (!is_done) waiting_[owner].push_back(std::move(work));
  const bool is_empty = waiting_.empty();
  lock.unlock();
  if (!is_empty) wake_.notify_one();
}

bool WorkQueue::Do(const Work& work, std::unique_lock<std::mutex>& lock) {
  is_working_ = true;
  lock.unlock();
  const bool is_done = work();
  lock.lock();
  is_working_ = false;
  return is_done;
}

void WorkQueue::Run() {
  std::string owner;
  std::unique_lock lock(mutex_);
  while (true) {
    wake_.wait(lock, [this] { return is_stopping_ || (!is_working_ && !waiting_.empty()); });
    if (is_stopping_) return;
    auto next = waiting_.upper_bound(owner);
    if (next == waiting_.end()) next = waiting_.begin();
    auto& [its_owner, works] = *next;
    owner = its_owner;
    if (!Do(works.front(), lock)) continue;
    works.pop_front();
    if (works.empty()) waiting_.erase(next);
  }
}

}  // namespace Vantor
