#pragma once

#include "core/vantor.h"
#include "platform/math/vector.h"

namespace Vantor {

/// A position during a jump.
struct JumpPoint {
  Vector3 GroundPosition;
  float Height = 0;
  bool IsFalling = false;
  bool IsDone = false;
};

/// The constants of melee jumps, which are the same for all characters. Times are seconds.
struct MeleeConstants {
  /// Reads the constants from the content.
  static MeleeConstants Read();

  /// The position at `time` after the start of a jump. The vertical speed is highest at take-off
  /// and landing.
  JumpPoint ProcessJumping(const Vector3& from, const Vector3& to, float time) const;

  float PrepJumpTime = 0;
  float JumpTime = 0;
  float PrepReturnTime = 0;
  float LandedTime = 0;
  float JumpHeight = 0;
  /// The usual distance between the target and the attacker's landing position.
  float MeleeDistance = 0;
  float MaxJumpDistance = 0;
  /// The distance up to which defenders react to an attacker who lands.
  float AttackRange = 0;
};

}  // namespace Vantor
