#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <type_traits>
#include <utility>

#include "core/host/service.h"
#include "core/host/view.h"
#include "core/logging/debug.h"
#include "core/time/timer_manager.h"

namespace Pellix {

/// A timer that stops when it is destroyed, so its owner may capture `this` in the callback.
/// Starting it again replaces the running timer. The callback may stop or start it, and destroy the
/// owner. Exceptions other than a `LoggedException` are logged, so that later timers still fire.
class OwnedTimer {
 public:
  OwnedTimer() = default;
  OwnedTimer(const OwnedTimer&) = delete;
  OwnedTimer& operator=(const OwnedTimer&) = delete;
  ~OwnedTimer() { Stop(); }

  void Stop();
  /// Calls back now instead of later, and for the last time. Does nothing unless the timer is
  /// running.
  void Trigger();
  /// Already false during the callback, unless the timer will fire again.
  bool IsRunning() const { return id_ != TimerId::INVALID && manager_; }

 protected:
  /// A closure of up to one pointer, such as `[this]`, needs no memory from the heap.
  template <class Callback>
  TimerDelegate Wrap(bool repeat, Callback callback) {
    Stop();
    repeats_ = repeat;
    return [this, callback = std::move(callback)](uint32_t) mutable {
      if (!repeats_) Stop();
      Debug::Guard(callback);
    };
  }
  void Keep(TimerManager& manager, uint32_t id);

 private:
  Ref<TimerManager> manager_;
  uint32_t id_ = TimerId::INVALID;
  bool repeats_ = false;
};

/// Gives a timer its clock and its unit of time. Content may hold any delay, so none is refused:
/// more than five days count as five days, negative values and NaN as 0.
template <class Delay, auto get_manager, auto create>
class ClockTimer final : public OwnedTimer {
 public:
  void Start(Delay delay, std::invocable auto callback) { Run(delay, false, std::move(callback)); }
  void StartRepeating(Delay period, std::invocable auto callback) {
    Run(period, true, std::move(callback));
  }

 private:
  void Run(Delay delay, bool repeat, auto callback) {
    constexpr Delay kUnit = std::is_floating_point_v<Delay> ? 1000 : 1;
    delay = delay > 0 ? std::min(delay, static_cast<Delay>(TimerManager::MAX_DELAY) / kUnit) : 0;
    auto& manager = get_manager();
    Keep(manager, (manager.*create)(delay, repeat, Wrap(repeat, std::move(callback))));
  }
};

// Not inline, or the timer types get hidden visibility, and the compiler warns of such members.
SimTimerManager& GetCurrentSimTimers();
ViewTimerManager& GetViewTimers();
TrueTimerManager& GetTrueTimers();

/// Milliseconds of the simulation that is current when the timer is started.
using SimTimer = ClockTimer<int64_t, GetCurrentSimTimers, &SimTimerManager::CreateSimTimer>;
/// Seconds of view time, which slow motion and pauses hold back.
using ViewTimer = ClockTimer<float, GetViewTimers, &ViewTimerManager::CreateViewTimer>;
/// Seconds of real time.
using TrueTimer = ClockTimer<float, GetTrueTimers, &TrueTimerManager::CreateTrueTimer>;

}  // namespace Pellix
