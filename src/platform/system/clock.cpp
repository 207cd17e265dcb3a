/*
 * Derives all times from one shared state, which `Start` resets. Real time comes from the steady
 * clock, while sleep detection and the steady date use the boot clock, which runs on through
 * sleep. `BeginFrame` must run once per frame, since only it moves scaled time and feeds the
 * `SleepWatch`. With a manual clock, both kinds of time read `manual_time` instead.
 */
#include "platform/system/clock.h"

#include <chrono>
#include <cmath>
#include <ctime>
#include <limits>

namespace Pellix::inline Platform {

namespace {

using SteadyClock = std::chrono::steady_clock;

struct {
  SteadyClock::time_point start = SteadyClock::now();
  DateTime calendar_start;
  double boot_start = 0;
  bool is_manual = false;
  double manual_time = 0;
  double manual_calendar = 0;
  double frame_start = 0;
  double scaled_time = 0;
  float scale = 1;
  SleepWatch sleep;
} clock_state;

/// From a clock that cannot be set and that includes the machine's sleep.
double GetSecondsSinceBoot() {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

/// Since the application started, including the machine's sleep.
double GetSecondsPassed() {
  return clock_state.is_manual ? clock_state.manual_time
                               : GetSecondsSinceBoot() - clock_state.boot_start;
}

// Wraps after about 49.7 days. The step through 64 bits is needed because converting a double that
// is too large for 32 bits is undefined.
uint32_t GetMillisecondsPassed() {
  return static_cast<uint32_t>(static_cast<uint64_t>(GetSecondsPassed() * 1000));
}

DateTime AddExactly(DateTime time, double seconds) {
  return time.AddTicks(std::llround(seconds * DateTime::TICKS_PER_SECOND));
}

}  // namespace

void SleepWatch::OnTurn(uint32_t now) {
  // Some clocks step back by a millisecond, which an unsigned difference shows as 49 days.
  if (last_turn_ && *last_turn_ - now <= LONGEST_TURN) return;
  // Unsigned subtraction also holds across a wrap: from 4294967000 to 2704 are 3000 ms, which
  // counts as a sleep.
  if (last_turn_ && now - *last_turn_ > LONGEST_TURN) waking_ = now;
  // Forgets an old waking, which would seem recent again after the clock has wrapped.
  constexpr uint32_t kDay = 24 * 60 * 60 * 1000;
  if (waking_ && now - *waking_ > kDay) waking_.reset();
  last_turn_ = now;
}

double Clock::GetPreciseRealTime() {
  if (clock_state.is_manual) return clock_state.manual_time;
  return std::chrono::duration<double>(SteadyClock::now() - clock_state.start).count();
}

int64_t Clock::GetSteadyMilliseconds() {
  return std::chrono::duration_cast<std::chrono::milliseconds>(
             SteadyClock::now().time_since_epoch())
      .count();
}

float Clock::GetScaledTime() { return static_cast<float>(clock_state.scaled_time); }
float Clock::GetTimeScale() { return clock_state.scale; }
void Clock::SetTimeScale(float scale) { clock_state.scale = scale; }

DateTime Clock::GetUtcNow() {
  // `MoveCalendar` shifts only this result, so `GetSteadyUtcNow` stays unaffected, as with a real
  // change of date.
  if (clock_state.is_manual) return AddExactly(GetSteadyUtcNow(), clock_state.manual_calendar);
  const auto since_epoch = std::chrono::system_clock::now().time_since_epoch();
  using Ticks = std::chrono::duration<int64_t, std::ratio<1, DateTime::TICKS_PER_SECOND>>;
  return DateTime::FromUnixSeconds(0).AddTicks(
      std::chrono::duration_cast<Ticks>(since_epoch).count());
}

DateTime Clock::GetSteadyUtcNow() {
  return AddExactly(clock_state.calendar_start, GetSecondsPassed());
}

double Clock::GetSecondsAwake() {
  const std::optional<uint32_t> waking = clock_state.sleep.GetWakingTime();
  // The difference is taken in 32 bits before the division, so it stays right if the clock has
  // wrapped since the waking.
  return waking ? (GetMillisecondsPassed() - *waking) / 1000.0
                : std::numeric_limits<double>::infinity();
}

void Clock::MoveCalendar(double seconds) { clock_state.manual_calendar += seconds; }

DateTime Clock::GetLocalNow() { return GetUtcNow().AddSeconds(GetUtcOffset() * 60LL); }

int Clock::GetUtcOffset() {
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  // `tm_gmtoff` is in seconds and includes daylight saving time: 19800 gives 330 minutes.
  return static_cast<int>(local.tm_gmtoff / 60);
}

void Clock::Start(bool is_manual) {
  clock_state = {};
  clock_state.start = SteadyClock::now();
  // Must come before `is_manual` is set, or `GetUtcNow` would compute the date from the still
  // empty `calendar_start`.
  clock_state.calendar_start = GetUtcNow();
  clock_state.boot_start = GetSecondsSinceBoot();
  clock_state.is_manual = is_manual;
}

void Clock::Advance(double seconds) { clock_state.manual_time += seconds; }

double Clock::BeginFrame() {
  clock_state.sleep.OnTurn(GetMillisecondsPassed());
  const double now = GetPreciseRealTime();
  const double elapsed = now - clock_state.frame_start;
  clock_state.frame_start = now;
  // The scale of this moment applies to the whole time since the last frame: 0.02 s at scale 0.5
  // add 0.01 s.
  clock_state.scaled_time += elapsed * clock_state.scale;
  return elapsed;
}

}  // namespace Pellix::inline Platform
