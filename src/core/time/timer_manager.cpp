#include "core/time/timer_manager.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "platform/math/numbers.h"
#include "platform/system/exception.h"
#include "platform/text/format.h"

namespace Pellix {

uint32_t TimerId::GetNext(uint32_t& last_id) {
  if (++last_id == INVALID) throw InvalidOperationException("Timer id rollover has occurred");
  return last_id;
}

/// Keeps killed timers until the outermost callback has returned or thrown.
class TimerManager::CallScope {
 public:
  explicit CallScope(TimerManager& manager) : manager_(manager) { manager_.running_calls_++; }
  CallScope(const CallScope&) = delete;
  CallScope& operator=(const CallScope&) = delete;
  ~CallScope() {
    if (--manager_.running_calls_ == 0) manager_.Recycle();
  }

 private:
  TimerManager& manager_;
};

uint32_t TimerManager::CreateTimer(uint32_t delay, bool repeat, TimerDelegate callback) {
  if (delay > MAX_DELAY) {
    throw ArgumentException(Format("Timer delay {0} exceeds maximum {1}", delay, MAX_DELAY));
  }
  if (!callback) throw ArgumentException("Null timer callback not supported nor useful");
  const uint32_t id = TimerId::GetNext(last_id_);
  Timer& timer = Add({id, std::max(delay, 1U), repeat, std::move(callback)});
  timer.TimeFire = time_now_ + timer.Delay;
  heap_.emplace_back();
  MoveUp(heap_.size() - 1, {timer.TimeFire, places_taken_++, &timer});
  return id;
}

TimerManager::Timer& TimerManager::Add(Timer timer) {
  if (spare_.empty()) return timers_.emplace(timer.Id, std::move(timer)).first->second;
  Timers::node_type spare = std::move(spare_.back());
  spare_.pop_back();
  spare.key() = timer.Id;
  spare.mapped() = std::move(timer);
  return timers_.insert(std::move(spare)).position->second;
}

void TimerManager::KillTimer(uint32_t id) {
  const auto found = timers_.find(id);
  if (found == timers_.end()) return;
  Timer& timer = found->second;
  timer.IsKilled = true;
  const HeapEntry last = heap_.back();
  heap_.pop_back();
  if (last.Target != &timer) {
    // The entry that fills the gap may belong above it or below.
    MoveUp(timer.HeapIndex, last);
    MoveDown(last.Target->HeapIndex, last);
  }
  killed_.push_back(timers_.extract(found));
  if (running_calls_ == 0) Recycle();
}

void TimerManager::Recycle() {
  while (!killed_.empty()) {
    Timers::node_type timer = std::move(killed_.back());
    killed_.pop_back();
    timer.mapped().Callback = nullptr;
    spare_.push_back(std::move(timer));
  }
}

void TimerManager::TriggerKillTimer(uint32_t id) {
  const auto found = timers_.find(id);
  if (found == timers_.end()) return;
  Call(found->second);
  KillTimer(id);
}

void TimerManager::EnsureTimerKilled(uint32_t& id) {
  KillTimer(id);
  id = TimerId::INVALID;
}

void TimerManager::OnDeltaTime(uint32_t dt) {
  time_now_ += dt;
  const CallScope scope(*this);
  while (!heap_.empty() && heap_.front().TimeFire <= time_now_) {
    Timer& timer = *heap_.front().Target;
    Call(timer);
    if (timer.Repeat) {
      Repeat(timer);
    } else if (!timer.IsKilled) {
      KillTimer(timer.Id);
    }
  }
}

void TimerManager::Call(const Timer& timer) {
  const CallScope scope(*this);
  timer.Callback(timer.Id);
}

/// Makes up for every period that has passed, then lets the timer take its next place.
void TimerManager::Repeat(Timer& timer) {
  while (!timer.IsKilled) {
    timer.TimeFire += timer.Delay;
    if (timer.TimeFire > time_now_) {
      MoveDown(timer.HeapIndex, {timer.TimeFire, places_taken_++, &timer});
      return;
    }
    Call(timer);
  }
}

uint32_t TimerManager::ToMilliseconds(float seconds, const char* error_format) {
  const float milliseconds = seconds * 1000;
  if (!(milliseconds >= 0 && milliseconds < 4294967296.0F)) {
    throw ArgumentException(Format(error_format, milliseconds));
  }
  return static_cast<uint32_t>(milliseconds);
}

void TimerManager::PutInHeap(size_t index, const HeapEntry& entry) {
  heap_[index] = entry;
  entry.Target->HeapIndex = index;
}

void TimerManager::MoveUp(size_t index, HeapEntry entry) {
  while (index > 0 && entry.IsBefore(heap_[(index - 1) / 2])) {
    PutInHeap(index, heap_[(index - 1) / 2]);
    index = (index - 1) / 2;
  }
  PutInHeap(index, entry);
}

void TimerManager::MoveDown(size_t index, HeapEntry entry) {
  for (size_t child = 2 * index + 1; child < heap_.size(); child = 2 * index + 1) {
    if (child + 1 < heap_.size() && heap_[child + 1].IsBefore(heap_[child])) child++;
    if (!heap_[child].IsBefore(entry)) break;
    PutInHeap(index, heap_[child]);
    index = child;
  }
  PutInHeap(index, entry);
}

uint32_t ViewTimerManager::CreateViewTimer(float delay, bool repeat, TimerDelegate callback) {
  return CreateTimer(ToMilliseconds(delay, "View timer delay {0} is out of range"), repeat,
                     std::move(callback));
}
void ViewTimerManager::OnViewFrameTime(float dt) { OnDeltaTime(Numbers::ToUInt32(dt * 1000)); }

uint32_t TrueTimerManager::CreateTrueTimer(float delay, bool repeat, TimerDelegate callback) {
  return CreateTimer(ToMilliseconds(delay, "True timer delay {0} is out of range"), repeat,
                     std::move(callback));
}
void TrueTimerManager::OnTrueFrameTime(float dt) { OnDeltaTime(Numbers::ToUInt32(dt * 1000)); }

}  // namespace Pellix
