/*
 * Turns real time into simulation steps. `OnUpdate` converts the time to scaled milliseconds and
 * adds the difference since the last call to an accumulator, from which steps of fixed length are
 * taken. With a step length of 0, the whole difference becomes one step.
 */
#include "core/time/sim_time_engine.h"

#include <ctime>

#include "platform/math/numbers.h"
#include "platform/system/exception.h"
#include "platform/text/format.h"

namespace Pellix {

constexpr float kMaxStepSeconds = 30;

SimTimeEngine::SimTimeEngine(uint32_t time_per_frame, double game_time)
    : time_per_frame_(time_per_frame), time_last_(game_time) {
  if (static_cast<float>(time_per_frame) * 0.001F > kMaxStepSeconds) {
    throw ArgumentException(Format("Illegal time per sim frame: {0}", time_per_frame));
  }
  ms_last_ = GetScaledMilliseconds();
}

void SimTimeEngine::OnUpdate(double game_time) {
  const uint32_t before = ms_last_;
  SetTime(game_time);
  // Unsigned subtraction stays right when the counter wraps: from 4294967290 to 4 is 10.
  const uint32_t delta = ms_last_ - before;
  if (time_per_frame_ == 0) {
    Step(delta);
    return;
  }

  time_accumulator_ += delta;
  for (int i = 0; i < MAX_SIM_FRAMES_PER_TRUE_FRAME; i++) {
    // Read in each iteration: an observer may have changed the step, even to 0.
    if (time_per_frame_ == 0 || time_accumulator_ < time_per_frame_) return;
    const uint32_t step = time_per_frame_;
    Step(step);
    // Subtracts the saved length, since an observer may have changed `time_per_frame_` during the
    // step.
    time_accumulator_ -= step;
  }
  // With steps of 100 and 1250 waiting, ten steps leave 250, which is reported as lost. A rest of
  // 50 would be kept for the next update.
  if (time_accumulator_ < time_per_frame_) return;
  lag_observers_.Dispatch([lost = time_accumulator_](ILagObserver& o) { o.OnTimeLost(lost); });
  time_accumulator_ = 0;
}

void SimTimeEngine::ScaleTime(float scale) {
  // Written as a negation so that NaN is refused too.
  if (!(scale >= 0 && scale <= MAX_SCALE)) {
    throw ArgumentException(Format("Unupported sim scale: {0}", scale));
  }
  scale_ = scale;
  // Without this, the next update would see the jump between the two scales as elapsed time.
  ms_last_ = GetScaledMilliseconds();
}

void SimTimeEngine::SetTime(double game_time) {
  time_last_ = game_time;
  ms_last_ = GetScaledMilliseconds();
}

void SimTimeEngine::UnregisterAll() {
  sim_observers_.Clear();
  lag_observers_.Clear();
}

uint32_t SimTimeEngine::GetScaledMilliseconds() const {
  return static_cast<uint32_t>(Numbers::ToInt64(time_last_ * 1000 * scale_));
}

/// The CPU time of this thread, so that a busy machine doesn't distort it.
static double GetCpuMilliseconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

void SimTimeEngine::Step(uint32_t dt) {
  // The -1 marks a step that began without a callback, in case an observer sets one during it.
  const double start = OnStepTaken ? GetCpuMilliseconds() : -1;
  sim_observers_.Dispatch([dt](ISimTimeObserver& observer) { observer.OnSimTime(dt); });
  if (OnStepTaken && start >= 0) OnStepTaken(static_cast<float>(GetCpuMilliseconds() - start));
}

}  // namespace Pellix
