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

void WorkQueue::Add(const Owner& owner, Work work) {
  {
    const std::lock_guard lock(mutex_);
    turns_.Waiting[owner.Address].Waiting[owner.Player].push_back(std::move(work));
  }
  wake_.notify_one();
}

void WorkQueue::Begin(const Owner& owner, Work work) {
  std::unique_lock lock(mutex_);
  const bool is_done = !is_working_ && turns_.Waiting.empty() && Do(work, lock);
  if (!is_done) turns_.Waiting[owner.Address].Waiting[owner.Player].push_back(std::move(work));
  const bool is_empty = turns_.Waiting.empty();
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

/// The entry of who comes after the last one.
static auto TakeTurn(auto& turns) {
  auto next = turns.Waiting.upper_bound(turns.Last);
  if (next == turns.Waiting.end()) next = turns.Waiting.begin();
  turns.Last = next->first;
  return next;
}

void WorkQueue::Run() {
  std::unique_lock lock(mutex_);
  while (true) {
    wake_.wait(lock, [this] { return is_stopping_ || (!is_working_ && !turns_.Waiting.empty()); });
    if (is_stopping_) return;
    const auto address = TakeTurn(turns_);
    const auto player = TakeTurn(address->second);
    if (!Do(player->second.front(), lock)) continue;
    player->second.pop_front();
    if (player->second.empty()) address->second.Waiting.erase(player);
    if (address->second.Waiting.empty()) turns_.Waiting.erase(address);
  }
}

}  // namespace Vantor
