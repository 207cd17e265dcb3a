#pragma once

#include <cstdint>
#include <optional>

#include "platform/text/date_time.h"

namespace Pellix::inline Platform {

/// Detects when a loop was suspended for long, as by the machine's sleep. Nothing could be received
/// meanwhile, and the network needs a while to return, so measure time-outs from the waking.
class SleepWatch {
 public:
  /// To be called once in each turn of the loop. `now`: milliseconds on a clock that includes
  /// sleep, and may wrap.
  void OnTurn(uint32_t now);
  /// When the last sleep ended, on the clock given to `OnTurn`; none if none ended within a day.
  std::optional<uint32_t> GetWakingTime() const { return waking_; }

 private:
  /// In ms; a longer turn counts as a sleep, even if it was only a slow frame, which does no harm.
  static constexpr uint32_t LONGEST_TURN = 2000;

  std::optional<uint32_t> last_turn_;
  std::optional<uint32_t> waking_;
};

/// The clocks of the process.
class Clock {
 public:
  /// Seconds since the application started: monotonic, never scaled, and running through pauses,
  /// but not through the machine's sleep. May advance within a frame.
  static float GetRealTime() { return static_cast<float>(GetPreciseRealTime()); }
  /// `GetRealTime` without its rounding, which reaches milliseconds after some hours.
  static double GetPreciseRealTime();
  /// The machine's monotonic clock, even in tests. Only differences have a meaning.
  static int64_t GetSteadyMilliseconds();

  /// Seconds that follow the time scale; stands still within a frame.
  static float GetScaledTime();
  static float GetTimeScale();
  /// 1 at start; 0 stops the scaled clock.
  static void SetTimeScale(float scale);

  /// The machine's current date and time, which users can change. A manual clock begins at the true
  /// time.
  static DateTime GetUtcNow();
  /// The date and time at the start plus the time that has passed since, including sleep. Changing
  /// the machine's date has no effect, so use this to compute another machine's time.
  static DateTime GetSteadyUtcNow();
  /// With a manual clock: changes the date and time, as a user of the machine can.
  static void MoveCalendar(double seconds);
  /// Seconds since the last sleep; infinity if none has ended within a day. See `SleepWatch`.
  static double GetSecondsAwake();
  static DateTime GetLocalNow();
  /// Minutes by which the local clock is ahead of UTC now.
  static int GetUtcOffset();

 private:
  friend class Application;

  /// Real and scaled time start at 0. `is_manual`: they pass only by `Advance`, for exact tests.
  static void Start(bool is_manual);
  static void Advance(double seconds);
  /// Returns the real seconds since the last frame began.
  static double BeginFrame();
};

/// Measures from its construction.
class Stopwatch {
 public:
  int64_t GetMilliseconds() const { return Clock::GetSteadyMilliseconds() - start_; }

 private:
  int64_t start_ = Clock::GetSteadyMilliseconds();
};

}  // namespace Pellix::inline Platform
