/*
 * Turns absolute game times into deltas of real time and hands them to observers. An update
 * reports whole seconds first, then physics sub-steps, then the frame, so frame observers see the
 * physics already advanced. The backend clock reports whole seconds only.
 */
#include "core/time/true_time_engine.h"

#include "platform/system/exception.h"
#include "platform/text/format.h"

namespace Pellix {

TrueTimeEngine::TrueTimeEngine(float time_per_frame, double game_time)
    : time_per_frame_(time_per_frame), time_last_(game_time) {
  // The negation also refuses NaN. With 0, the sub-steps would use up no time.
  if (!(time_per_frame > 0)) {
    throw ArgumentException(Format("Illegal time per true frame: {0}", time_per_frame));
  }
}

void TrueTimeEngine::OnFrameStart() {
  start_observers_.Dispatch([](IFrameStartObserver& o) { o.OnFrameStart(); });
}

void TrueTimeEngine::OnUpdate(double game_time) {
  // Subtracted as doubles, since floats would lose the milliseconds after hours of running.
  const auto dt = static_cast<float>(game_time - time_last_);
  time_last_ = game_time;
  if (const int seconds = seconds_.Add(dt)) {
    clock_observers_.Dispatch([&](ITrueClockTimeObserver& o) { o.OnTrueClockTime(seconds); });
  }
  if (dt > 0) StepPhysics(dt);
  frame_observers_.Dispatch([&](ITrueFrameTimeObserver& o) { o.OnTrueFrameTime(dt); });
}

void TrueTimeEngine::StepPhysics(float remaining) {
  const auto step = [&](float dt) {
    physics_observers_.Dispatch([&](ITruePhysicsTimeObserver& o) { o.OnTruePhysicsTime(dt); });
  };
  for (int i = 0; i < MAX_PHYSICS_FRAMES_PER_TRUE_FRAME; i++) {
    // `<=` makes a frame of exactly one sub-step end here, without an empty one after it.
    if (remaining <= time_per_frame_) {
      step(remaining);
      return;
    }
    step(time_per_frame_);
    remaining -= time_per_frame_;
  }
  // Reached only if the frame outlasts the permitted sub-steps: at 0.05 s each, a frame of 2.5 s
  // leaves 1.5 s.
  physics_observers_.Dispatch(
      [&](ITruePhysicsTimeObserver& o) { o.OnTruePhysicsTimeSkipped(remaining); });
}

void TrueTimeEngine::UnregisterAll() {
  start_observers_.Clear();
  frame_observers_.Clear();
  physics_observers_.Clear();
  clock_observers_.Clear();
}

void BackendTimeEngine::OnUpdate(double game_time) {
  const int seconds = seconds_.Add(static_cast<float>(game_time - time_last_));
  time_last_ = game_time;
  if (seconds == 0) return;
  clock_observers_.Dispatch([&](IBackendClockTimeObserver& o) { o.OnBackendClockTime(seconds); });
}

}  // namespace Pellix
