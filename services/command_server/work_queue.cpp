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

void WorkQueue::Run() {
  std::string owner;
  std::unique_lock lock(mutex_);
  while (true) {
    wake_.wait(lock, [this] { return is_stopping_ || !waiting_.empty(); });
    if (is_stopping_) return;
    auto next = waiting_.upper_bound(owner);
    if (next == waiting_.end()) next = waiting_.begin();
    auto& [its_owner, works] = *next;
    owner = its_owner;
    Work& work = works.front();
    lock.unlock();
    const bool is_done = work();
    lock.lock();
    if (!is_done) continue;
    works.pop_front();
    if (works.empty()) waiting_.erase(next);
  }
}

}  // namespace Vantor
