#include "platform/system/clock.h"

#include <chrono>
#include <cmath>
#include <ctime>

namespace Pellix::inline Platform {

namespace {

using SteadyClock = std::chrono::steady_clock;

struct {
  SteadyClock::time_point start = SteadyClock::now();
  bool is_manual = false;
  DateTime manual_start;
  double manual_time = 0;
  double frame_start = 0;
  double scaled_time = 0;
  float scale = 1;
} clock_state;

}  // namespace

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
  if (clock_state.is_manual) {
    return clock_state.manual_start.AddTicks(
        std::llround(clock_state.manual_time * DateTime::TICKS_PER_SECOND));
  }
  const auto since_epoch = std::chrono::system_clock::now().time_since_epoch();
  using Ticks = std::chrono::duration<int64_t, std::ratio<1, DateTime::TICKS_PER_SECOND>>;
  return DateTime::FromUnixSeconds(0).AddTicks(
      std::chrono::duration_cast<Ticks>(since_epoch).count());
}

DateTime Clock::GetLocalNow() { return GetUtcNow().AddSeconds(GetUtcOffset() * 60LL); }

int Clock::GetUtcOffset() {
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  return static_cast<int>(local.tm_gmtoff / 60);
}

void Clock::Start(bool is_manual) {
  clock_state = {};
  clock_state.start = SteadyClock::now();
  clock_state.manual_start = GetUtcNow();
  clock_state.is_manual = is_manual;
}

void Clock::Advance(double seconds) { clock_state.manual_time += seconds; }

double Clock::BeginFrame() {
  const double now = GetPreciseRealTime();
  const double elapsed = now - clock_state.frame_start;
  clock_state.frame_start = now;
  clock_state.scaled_time += elapsed * clock_state.scale;
  return elapsed;
}

}  // namespace Pellix::inline Platform
