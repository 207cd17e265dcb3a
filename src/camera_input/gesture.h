#pragma once

#include "platform/math/vector.h"

namespace Pellix {

/// Classifies a touch: a tap while it stays near its start; then a swipe until it is slow; then a
/// drag. It never returns to an earlier kind.
class Gesture {
 public:
  enum class Kind { Tap, Swipe, Drag };

  struct Tolerances {
    /// Pixels.
    float TapRadius = 0;
    /// Pixels a second.
    float SwipeSpeed = 0;
  };

  Gesture(Vector2 start, double time) : start_(start), last_(start), last_time_(time) {}

  /// The kind recognised so far, and the position from which a drag's step is measured.
  struct Step {
    Gesture::Kind Kind;
    Vector2 From;
  };
  Step Move(Vector2 position, double time, const Tolerances& tolerances);
  Step End(Vector2 position, const Tolerances& tolerances) const;

  Vector2 GetStart() const { return start_; }
  Vector2 GetLast() const { return last_; }

 private:
  bool IsTapAt(Vector2 position, const Tolerances& tolerances) const {
    return kind_ == Kind::Tap && Length(position - start_) <= tolerances.TapRadius;
  }

  Kind kind_ = Kind::Tap;
  Vector2 start_;
  Vector2 last_;
  double last_time_;
};

}  // namespace Pellix
