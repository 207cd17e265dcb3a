#pragma once

#include "core/vantor.h"
#include "platform/math/vector.h"

namespace Vantor {

/// A place on the way of a leap.
struct JumpPoint {
  Vector3 GroundPosition;
  float Height = 0;
  bool IsFalling = false;
  bool IsDone = false;
};

/// How all fighters leap. Times are seconds.
struct MeleeConstants {
  /// Reads the game's present constants.
  static MeleeConstants Read();

  /// The position in a leap after `time`. It rises fast, hangs, and falls fast.
  JumpPoint ProcessJumping(const Vector3& from, const Vector3& to, float time) const;

  float PrepJumpTime = 0;
  float JumpTime = 0;
  float PrepReturnTime = 0;
  float LandedTime = 0;
  float JumpHeight = 0;
  /// From the target to where the attacker lands.
  float MeleeDistance = 0;
  float MaxJumpDistance = 0;
  /// The distance within which a defender reacts to a landing.
  float AttackRange = 0;
};

}  // namespace Vantor
