/*
 * Runs work one piece at a time, on a background thread or, if the queue is idle, directly on the
 * thread that calls Begin. Waiting work is grouped by address and then by player; Run picks the
 * address with the least recent CPU time, then the next player in turn. `mutex_` guards this state
 * but is released while work runs, and `is_working_` keeps a second piece from starting meanwhile.
 * Work that returns false stays queued and is tried again.
 */
#include "services/command_server/work_queue.h"

#include <algorithm>
#include <ctime>
#include <utility>

#include "platform/system/clock.h"

namespace Vantor {

// Run starts at once and uses the other members, so they must be declared before `thread_`.
WorkQueue::WorkQueue() : thread_(&WorkQueue::Run, this) {}

// Lets the running work finish but drops what is waiting. Further calls do nothing. Must not be
// called from work on the queue's own thread, which can't join itself.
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
  auto shared = std::make_shared<const Work>(std::move(work));
  {
    const std::lock_guard lock(mutex_);
    turns_.Waiting[owner.Address].Waiting[owner.Player].push_back(std::move(shared));
  }
  wake_.notify_one();
}

Pellix::Subscription WorkQueue::Begin(const Owner& owner, Work work) {
  const auto shared = std::make_shared<const Work>(std::move(work));
  std::unique_lock lock(mutex_);
  const bool is_done = !is_working_ && turns_.Waiting.empty() && Do(owner.Address, *shared, lock);
  if (!is_done) turns_.Waiting[owner.Address].Waiting[owner.Player].push_back(shared);
  // Others may have added work while Do had released the lock. Their wake-up had no effect because
  // `is_working_` was set, so the thread must be woken again.
  const bool is_empty = turns_.Waiting.empty();
  lock.unlock();
  if (!is_empty) wake_.notify_one();
  // Holds only a weak pointer, so that finished work is freed and cancelling it later does
  // nothing.
  return Pellix::Subscription([this, owner, weak = std::weak_ptr(shared)] {
    const SharedWork waiting = weak.lock();
    if (!waiting) return;
    const std::lock_guard removal(mutex_);
    Remove(owner, waiting);
  });
}

// Also removes emptied players and addresses, because Run takes the front of a list without
// checking. Does nothing if the work is already gone.
void WorkQueue::Remove(const Owner& owner, const SharedWork& work) {
  const auto address = turns_.Waiting.find(owner.Address);
  if (address == turns_.Waiting.end()) return;
  auto& players = address->second.Waiting;
  const auto player = players.find(owner.Player);
  if (player == players.end()) return;
  const auto found = std::ranges::find(player->second, work);
  if (found != player->second.end()) player->second.erase(found);
  if (player->second.empty()) players.erase(player);
  if (players.empty()) turns_.Waiting.erase(address);
}

/// The CPU time that this thread has used.
static int64_t GetWorkedMicroseconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return int64_t{time.tv_sec} * 1'000'000 + time.tv_nsec / 1000;
}

// Expects `lock` to be held and returns with it held again.
bool WorkQueue::Do(const std::string& address, const Work& work,
                   std::unique_lock<std::mutex>& lock) {
  // The maximum CPU time that is recorded for an address, in microseconds. Addresses with less
  // recorded time go first, so this limits how long a busy address must wait.
  constexpr int64_t kMostRecentWork = 10'000;
  is_working_ = true;
  lock.unlock();
  const int64_t begin = GetWorkedMicroseconds();
  const bool is_done = work();
  const int64_t worked = GetWorkedMicroseconds() - begin;
  lock.lock();
  is_working_ = false;
  const int64_t now = Pellix::Clock::GetSteadyMilliseconds();
  std::erase_if(work_ends_, [&](const auto& end) { return end.second <= now; });
  int64_t& end = work_ends_.try_emplace(address, now).first->second;
  // Each microsecond of work moves the end by a millisecond, so the record fades over time. Work
  // of 3000 microseconds counts as 3 at first, as 1 after 1.5 seconds and as 0 after 3 seconds.
  end = std::min(end + worked, now + kMostRecentWork);
  return is_done;
}

int64_t WorkQueue::GetRecentWork(const std::string& address) const {
  const auto end = work_ends_.find(address);
  return end == work_ends_.end()
             ? 0
             : std::max<int64_t>(end->second - Pellix::Clock::GetSteadyMilliseconds(), 0) / 1000;
}

/// Chooses the address or player whose work is run next. Those with the lowest result of `get_rank`
/// take turns.
static auto TakeTurn(auto& turns, auto get_rank) {
  // Starts behind the last one chosen and wraps around, so that equal ranks rotate. With A, B and
  // C ranked 0, 5 and 0, and B chosen last, C is next, then A. `Waiting` must not be empty.
  auto entry = turns.Waiting.upper_bound(turns.Last);
  auto next = turns.Waiting.end();
  int64_t lowest = 0;
  for (size_t i = 0; i < turns.Waiting.size(); i++, ++entry) {
    if (entry == turns.Waiting.end()) entry = turns.Waiting.begin();
    const int64_t rank = get_rank(entry->first);
    if (next != turns.Waiting.end() && rank >= lowest) continue;
    next = entry;
    lowest = rank;
  }
  turns.Last = next->first;
  return next;
}

void WorkQueue::Run() {
  std::unique_lock lock(mutex_);
  while (true) {
    wake_.wait(lock, [this] { return is_stopping_ || (!is_working_ && !turns_.Waiting.empty()); });
    if (is_stopping_) return;
    const auto address =
        TakeTurn(turns_, [this](const std::string& name) { return GetRecentWork(name); });
    const auto player = TakeTurn(address->second, [](const auto&) { return 0; });
    // Copies the names and the pointer, because the entries may be removed while Do has released
    // the lock.
    const Owner owner{address->first, player->first};
    const SharedWork work = player->second.front();
    if (Do(owner.Address, *work, lock)) Remove(owner, work);
  }
}

}  // namespace Vantor
