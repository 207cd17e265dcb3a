#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <utility>

#include "platform/text/date_time.h"

namespace Corvane::Tarvo::inline Client {

/// A duration in the ticks of `DateTime`.
using TimeSpan = std::chrono::duration<int64_t, std::ratio<1, Pellix::DateTime::TICKS_PER_SECOND>>;

inline TimeSpan GetTimeBetween(Pellix::DateTime from, Pellix::DateTime to) {
  return TimeSpan(to.GetTicks() - from.GetTicks());
}

/// Runs callbacks after delays, by a clock of its own that only `AdvanceTime` advances.
class BasicScheduler {
 public:
  using ScheduleCallback = std::function<void()>;

  static constexpr TimeSpan MIN_DELAY = std::chrono::milliseconds(1);
  static constexpr TimeSpan MAX_DELAY = std::chrono::hours(2);

  /// The delay is clamped to `MIN_DELAY` and `MAX_DELAY`. Returns an id, which is never 0.
  int32_t Schedule(TimeSpan delay, ScheduleCallback callback);
  /// Ignores an id that is not pending.
  void Cancel(int32_t id);
  bool IsPending(int32_t id) const { return end_times_.contains(id); }

  /// Runs the callbacks that have come due, the earliest first. If one throws, the rest waits for
  /// the next call.
  void AdvanceTime(TimeSpan delta);

 private:
  std::map<std::pair<TimeSpan, int32_t>, ScheduleCallback> events_;
  std::map<int32_t, TimeSpan> end_times_;
  int32_t next_id_ = 1;
  TimeSpan now_{};
};

}  // namespace Corvane::Tarvo::inline Client
