#pragma once

#include "platform/math/vector.h"
#include "platform/text/enum_table.h"

namespace Pellix {

/// How fast a camera moves to its target: by one of seven springs, or at once.
PELLIX_ENUM(EasingMethod, Slow, Medium, Fast, Light, Ridiculous, Ludicrous, Plaid, Immediate);

struct SpringStrength {
  float Mass;
  float K;
};

/// Pulls a position toward an anchor, with critical damping.
class DampedSpring {
 public:
  /// The mass must be above 0, also for `SetSpring`.
  explicit DampedSpring(SpringStrength strength) { SetSpring(strength); }
  /// With the strength of `EasingMethod::Medium`.
  DampedSpring() { SetEasingMethod(EasingMethod::Medium); }

  // The spring may be replaced during a move.
  void SetSpring(SpringStrength strength);
  /// `Immediate` has no spring: it only logs a warning.
  void SetEasingMethod(EasingMethod method);
  SpringStrength GetSpring() const { return strength_; }

  const Vector3& GetAnchor() const { return anchor_; }
  void SetAnchor(const Vector3& anchor);
  const Vector3& GetPosition() const { return position_; }
  void SetPosition(const Vector3& position);
  /// Sets anchor and position, and keeps the velocity.
  void Place(const Vector3& point);
  /// Moves smoothly to the point, or at once with `Immediate`.
  void GoTo(const Vector3& point, EasingMethod method);
  const Vector3& GetVelocity() const { return velocity_; }

  /// True from a change of anchor or position until the position has come to rest.
  bool IsMoving() const { return is_moving_; }
  /// Stops at the current position.
  void StopMoving();
  void Move(float dt);

  float SpeedLimit = 1e10F;
  /// An acceleration, in spite of the name.
  Vector3 AdditionalForce;

 private:
  void Step(float dt);

  SpringStrength strength_ = {};
  /// The frequency of the undamped spring, in radians a second.
  float frequency_ = 0;
  Vector3 anchor_;
  Vector3 position_;
  Vector3 velocity_;
  bool is_moving_ = false;
};

}  // namespace Pellix
