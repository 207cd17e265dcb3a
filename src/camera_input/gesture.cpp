/*
 * Turns the positions and times of one touch into a tap, swipe or drag.
 */
#include "camera_input/gesture.h"

#include <utility>

namespace Pellix {

Gesture::Step Gesture::Move(Vector2 position, double time, const Tolerances& tolerances) {
  const Vector2 from = std::exchange(last_, position);
  const auto dt = static_cast<float>(time - std::exchange(last_time_, time));
  if (kind_ == Kind::Drag || IsTapAt(position, tolerances)) return {kind_, from};

  // Only the latest movement counts, not the average since the start. Without elapsed time it is
  // fast.
  const bool is_fast = dt <= 0 || Length(position - from) > tolerances.SwipeSpeed * dt;
  kind_ = is_fast ? Kind::Swipe : Kind::Drag;
  // Measuring from the start gives the first drag step the distance covered before the drag was
  // recognised.
  return {kind_, start_};
}

Gesture::Step Gesture::End(Vector2 position, const Tolerances& tolerances) const {
  if (IsTapAt(position, tolerances)) return {Kind::Tap, last_};
  return {kind_ == Kind::Drag || position == start_ ? Kind::Drag : Kind::Swipe, last_};
}

}  // namespace Pellix
