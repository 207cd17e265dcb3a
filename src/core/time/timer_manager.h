#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <memory_resource>
#include <vector>

#include "core/time/time_observers.h"
#include "platform/scenes/ref.h"

namespace Pellix {

/// Ids that count up from 1.
struct TimerId {
  /// Stands for no timer.
  static constexpr uint32_t INVALID = 0;

  /// Throws when the counter has run out.
  static uint32_t GetNext(uint32_t& last_id);
};

/// Called with the timer's id. The callback may create and kill timers, its own included.
using TimerDelegate = std::function<void(uint32_t id)>;

/// Calls back after a delay, once or repeatedly. Timers that are due in the same update fire in the
/// order of their times; at equal times, in the order in which they were created or last repeated.
/// A repeating timer whose period has passed several times is called that often in a row.
///
/// Each derived class is for one clock.
class TimerManager : public EngineObject {
 public:
  /// Milliseconds: five days.
  static constexpr uint32_t MAX_DELAY = 432'000'000;

  TimerManager(const TimerManager&) = delete;
  TimerManager& operator=(const TimerManager&) = delete;

  int GetTimerCount() const { return static_cast<int>(timers_.size()); }

 protected:
  TimerManager() = default;
  /// Destroying the callbacks may destroy owners of other timers, whose references to this manager
  /// must be null by then.
  ~TimerManager() override { EndLife(); }

  /// `delay` in milliseconds; 0 counts as 1.
  uint32_t CreateTimer(uint32_t delay, bool repeat, TimerDelegate callback);
  /// Does nothing if the timer no longer exists.
  void KillTimer(uint32_t id);
  /// Calls the timer's callback at once, then kills the timer. Does nothing if it no longer exists.
  void TriggerKillTimer(uint32_t id);
  /// Kills the timer if it still exists, and sets `id` to `INVALID`.
  void EnsureTimerKilled(uint32_t& id);
  void OnDeltaTime(uint32_t dt);
  /// The sum of the times that `OnDeltaTime` has received, in milliseconds.
  uint64_t GetTimeNow() const { return time_now_; }

  /// If the time is out of range, throws an exception with `error_format` and the milliseconds.
  static uint32_t ToMilliseconds(float seconds, const char* error_format);

 private:
  friend class OwnedTimer;

  struct Timer {
    uint32_t Id;
    uint32_t Delay;
    bool Repeat;
    TimerDelegate Callback;
    uint64_t TimeFire;
    bool IsKilled = false;
  };

  void Enqueue(std::shared_ptr<Timer> timer);
  void CatchUp(const std::shared_ptr<Timer>& timer);

  uint32_t last_id_ = TimerId::INVALID;
  uint64_t time_now_ = 0;
  /// Reuses the memory of earlier timers, since battles create thousands.
  std::pmr::unsynchronized_pool_resource memory_;
  /// Sorted by the time at which they fire. Few exist at once, so a vector is enough. The pointers
  /// are shared, since a callback may kill its own timer.
  std::vector<std::shared_ptr<Timer>> timers_;
};

/// Timers in simulation time; delays in milliseconds.
class SimTimerManager final : public TimerManager, public ISimTimeObserver {
 public:
  /// Milliseconds of simulation time since the manager was created.
  uint64_t GetTime() const { return GetTimeNow(); }
  uint32_t CreateSimTimer(uint32_t delay, bool repeat, TimerDelegate callback) {
    return CreateTimer(delay, repeat, std::move(callback));
  }
  void KillSimTimer(uint32_t id) { KillTimer(id); }
  void TriggerKillSimTimer(uint32_t id) { TriggerKillTimer(id); }
  void EnsureSimTimerKilled(uint32_t& id) { EnsureTimerKilled(id); }
  void OnSimTime(uint32_t dt) override { OnDeltaTime(dt); }
};

/// Timers in view time; delays in seconds.
class ViewTimerManager final : public TimerManager, public IViewFrameTimeObserver {
 public:
  uint32_t CreateViewTimer(float delay, bool repeat, TimerDelegate callback);
  void KillViewTimer(uint32_t id) { KillTimer(id); }
  void TriggerKillViewTimer(uint32_t id) { TriggerKillTimer(id); }
  void EnsureViewTimerKilled(uint32_t& id) { EnsureTimerKilled(id); }
  void OnViewFrameTime(float dt) override;
};

/// Timers in real time; delays in seconds.
class TrueTimerManager final : public TimerManager, public ITrueFrameTimeObserver {
 public:
  uint32_t CreateTrueTimer(float delay, bool repeat, TimerDelegate callback);
  void KillTrueTimer(uint32_t id) { KillTimer(id); }
  void TriggerKillTrueTimer(uint32_t id) { TriggerKillTimer(id); }
  void EnsureTrueTimerKilled(uint32_t& id) { EnsureTimerKilled(id); }
  void OnTrueFrameTime(float dt) override;
};

}  // namespace Pellix
