#pragma once

#include "platform/math/vector.h"
#include "platform/text/enum_table.h"

namespace Pellix {

/// How fast a camera gets somewhere: by one of seven springs, or at once.
PELLIX_ENUM(EasingMethod, Slow, Medium, Fast, Light, Ridiculous, Ludicrous, Plaid, Immediate);

struct SpringStrength {
  float Mass;
  float K;
};

/// Pulls a position toward an anchor as fast as it can without swinging.
class DampedSpring {
 public:
  /// The mass must be above 0, here and below.
  explicit DampedSpring(SpringStrength strength) { SetSpring(strength); }
  /// With the strength of `EasingMethod::Medium`.
  DampedSpring() { SetEasingMethod(EasingMethod::Medium); }

  // They may change in the middle of a move.
  void SetSpring(SpringStrength strength);
  /// `Immediate` is no spring: it is logged, and changes nothing.
  void SetEasingMethod(EasingMethod method);
  SpringStrength GetSpring() const { return strength_; }

  const Vector3& GetAnchor() const { return anchor_; }
  void SetAnchor(const Vector3& anchor);
  const Vector3& GetPosition() const { return position_; }
  void SetPosition(const Vector3& position);
  /// Sets anchor and position. What speed it has, it keeps.
  void Place(const Vector3& point);
  /// Eases there with that method.
  void GoTo(const Vector3& point, EasingMethod method);
  const Vector3& GetVelocity() const { return velocity_; }

  /// True from any change of anchor or position until a `Move` finds it at rest.
  bool IsMoving() const { return is_moving_; }
  /// Rests where it is.
  void StopMoving();
  void Move(float dt);

  float SpeedLimit = 1e10F;
  /// An acceleration.
  Vector3 AdditionalForce;

 private:
  void Step(float dt);

  SpringStrength strength_ = {};
  /// Radians a second, at which it would swing undamped.
  float frequency_ = 0;
  Vector3 anchor_;
  Vector3 position_;
  Vector3 velocity_;
  bool is_moving_ = false;
};

}  // namespace Pellix
