#pragma once

#include <algorithm>

#include "core/utils/math_utils.h"
#include "core/vantor.h"
#include "platform/math/trigonometry.h"

namespace Vantor {

/// Degrees above the horizon.
inline float GetElevation(const Vector3& direction) {
  return Atan2(direction.Y, Length(Vector2{direction.X, direction.Z})) * DEGREES_PER_RADIAN;
}

/// Degrees to the right, the shorter way round.
inline float GetTurnBetween(const Vector3& from, const Vector3& to) {
  float turn = MathUtils::CalculateAngleFacingUsingDirection(to) -
               MathUtils::CalculateAngleFacingUsingDirection(from);
  MathUtils::AngleBound180(turn);
  return turn;
}

/// `step` must not be negative.
inline float MoveTowards(float value, float target, float step) {
  return std::clamp(target, value - step, value + step);
}

}  // namespace Vantor
