/*
 * Keeps timers in a list sorted by due time and fires them as a clock advances. Each derived
 * manager feeds its clock into `OnDeltaTime`, which works through the front of the list until the
 * next timer lies in the future. Callbacks may change the list while it is being worked through,
 * so a timer is held by a shared pointer during its call and looked up again by id to remove it.
 */
#include "core/time/timer_manager.h"

#include <algorithm>
#include <utility>

#include "platform/math/numbers.h"
#include "platform/system/exception.h"
#include "platform/text/format.h"

namespace Pellix {

uint32_t TimerId::GetNext(uint32_t& last_id) {
  if (++last_id == INVALID) throw InvalidOperationException("Timer id rollover has occurred");
  return last_id;
}

uint32_t TimerManager::CreateTimer(uint32_t delay, bool repeat, TimerDelegate callback) {
  // All checks come before `GetNext`, so a refused timer uses up no id.
  if (delay > MAX_DELAY) {
    throw ArgumentException(Format("Timer delay {0} exceeds maximum {1}", delay, MAX_DELAY));
  }
  if (!callback) throw ArgumentException("Null timer callback not supported nor useful");
  const uint32_t id = TimerId::GetNext(last_id_);
  // With a delay of 0, a repeating timer would never get past the current time in `CatchUp`. The
  // minimum of 1 also keeps a timer created by a callback from firing in the same update.
  delay = std::max(delay, 1U);
  Enqueue(std::allocate_shared<Timer>(
      std::pmr::polymorphic_allocator<Timer>(&memory_),
      Timer{id, delay, repeat, std::move(callback), time_now_ + delay}));
  return id;
}

/// Inserts the timer after all others that fire at the same time.
void TimerManager::Enqueue(std::shared_ptr<Timer> timer) {
  const auto place = std::ranges::upper_bound(timers_, timer->TimeFire, {}, &Timer::TimeFire);
  timers_.insert(place, std::move(timer));
}

void TimerManager::KillTimer(uint32_t id) {
  const auto found = std::ranges::find(timers_, id, &Timer::Id);
  if (found == timers_.end()) return;
  // Destroyed after `erase`, since destroying the callback may kill other timers.
  const std::shared_ptr<Timer> killed = *found;
  // Tells `CatchUp` to stop when a callback has killed its own timer.
  killed->IsKilled = true;
  timers_.erase(found);
}

void TimerManager::TriggerKillTimer(uint32_t id) {
  const auto found = std::ranges::find(timers_, id, &Timer::Id);
  if (found == timers_.end()) return;
  const std::shared_ptr<Timer> timer = *found;
  // The timer is still queued during the call, so it survives if the callback throws.
  timer->Callback(id);
  KillTimer(id);
}

void TimerManager::EnsureTimerKilled(uint32_t& id) {
  KillTimer(id);
  id = TimerId::INVALID;
}

void TimerManager::OnDeltaTime(uint32_t dt) {
  time_now_ += dt;
  // The front is read anew each time, since the last callback may have added or killed timers. A
  // timer leaves the front only after its callback returns.
  while (!timers_.empty() && timers_.front()->TimeFire <= time_now_) {
    const std::shared_ptr<Timer> timer = timers_.front();
    timer->Callback(timer->Id);
    if (timer->Repeat) {
      CatchUp(timer);
    } else {
      KillTimer(timer->Id);
    }
  }
}

/// Calls back for every further period that has passed, then queues the timer for the next one.
void TimerManager::CatchUp(const std::shared_ptr<Timer>& timer) {
  while (!timer->IsKilled) {
    timer->TimeFire += timer->Delay;
    if (timer->TimeFire > time_now_) {
      // Its new time no longer fits its place at the front, so it must go before `Enqueue` does a
      // binary search. With a delay of 100 and 350 ms passed, it is queued for 400.
      std::erase(timers_, timer);
      Enqueue(timer);
      return;
    }
    timer->Callback(timer->Id);
  }
}

uint32_t TimerManager::ToMilliseconds(float seconds, const char* error_format) {
  const float milliseconds = seconds * 1000;
  // Written as a negation so that NaN is refused too. From 2^32 on, the conversion to `uint32_t`
  // would be undefined; `CreateTimer` checks the lower `MAX_DELAY`.
  if (!(milliseconds >= 0 && milliseconds < 4294967296.0F)) {
    throw ArgumentException(Format(error_format, milliseconds));
  }
  return static_cast<uint32_t>(milliseconds);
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
