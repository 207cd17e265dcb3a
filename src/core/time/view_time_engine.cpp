#include "core/time/view_time_engine.h"

#include <algorithm>

#include "platform/system/exception.h"
#include "platform/text/format.h"

namespace Pellix {

ViewTimeEngine::ViewTimeEngine(float time_per_frame, double game_time)
    : time_per_frame_(time_per_frame), time_last_(game_time) {
  if (!(time_per_frame > 0)) {
    throw ArgumentException(Format("Illegal time per view frame: {0}", time_per_frame));
  }
}

void ViewTimeEngine::OnUpdate(double game_time) {
  float dt = static_cast<float>(game_time - time_last_) * scale_;
  time_last_ = game_time;
  // Lost time only shortens this frame. What exceeds the frame is not subtracted from later ones.
  dt -= time_lost_;
  time_lost_ = 0;
  if (dt <= 0) return;

  if (const int seconds = seconds_.Add(dt)) {
    clock_observers_.Dispatch([&](IViewClockTimeObserver& o) { o.OnViewClockTime(seconds); });
  }
  for (float remaining = dt; remaining > 0;) {
    const float step = std::min(remaining, time_per_frame_);
    physics_observers_.Dispatch([&](IViewPhysicsTimeObserver& o) { o.OnViewPhysicsTime(step); });
    const float rest = remaining - step;
    // After days without a frame, rounding cancels the step out, and the loop would never end.
    if (rest == remaining) break;
    remaining = rest;
  }
  frame_observers_.Dispatch([&](IViewFrameTimeObserver& o) { o.OnViewFrameTime(dt); });
}

void ViewTimeEngine::OnTimeLost(uint32_t milliseconds) {
  time_lost_ += static_cast<float>(milliseconds) * 0.001F;
}

void ViewTimeEngine::UnregisterAll() {
  frame_observers_.Clear();
  physics_observers_.Clear();
  clock_observers_.Clear();
}

}  // namespace Pellix
