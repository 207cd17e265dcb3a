#pragma once

#include <cstdint>
#include <span>

#include "platform/math/vector.h"

namespace Pellix::inline Utils {

/// Tolerant comparisons and small geometry. Angles are degrees unless a name says radians.
class MathUtils {
 public:
  static constexpr float EPSILON = 5e-5F;
  /// The greatest squared length of a vector that counts as zero.
  static constexpr float ZERO_SQR_MAGNITUDE = 0.005F;

  static constexpr bool IsZero(float x) { return x >= -EPSILON && x <= EPSILON; }
  static constexpr bool IsPositive(float x) { return x > EPSILON; }
  static constexpr bool IsNegative(float x) { return x < -EPSILON; }
  static constexpr bool IsEqual(float a, float b) { return IsZero(a - b); }
  static constexpr bool IsWithin(float x, float min, float max) {
    return min - EPSILON <= x && x <= max + EPSILON;
  }
  static constexpr bool IsZero(const Vector3& v) { return Dot(v, v) <= ZERO_SQR_MAGNITUDE; }
  static constexpr bool IsEqual(const Vector3& a, const Vector3& b) { return IsZero(a - b); }

  /// The vector with height 0.
  static constexpr Vector3 Flatten(const Vector3& v) { return {v.X, 0, v.Z}; }
  /// The yaw in which `direction` looks, -180 to 180; 90 when it has no horizontal part.
  static float CalculateAngleFacingUsingDirection(const Vector3& direction);
  /// Wraps the angle into -360 to 360, `AngleBound180` into -180 to 180; bounds included.
  static void AngleBound360(float& angle);
  static void AngleBound180(float& angle);

  struct SphereEntry {
    bool IsHit = false;
    float Distance = 0;  // From `origin`; also set if only the extended segment hits.
    float Part = 0;      // The share of the segment before the entry.
    Vector3 Location;
  };
  /// Where the segment from `origin` to `end` first enters a sphere. A segment that begins inside
  /// does not enter it.
  static SphereEntry IntersectLineSphere(const Vector3& origin, const Vector3& end,
                                         const Vector3& center, float radius_squared);

  struct Crossing {
    bool IsHit = false;
    float T = 0;  // Position on the first segment: 0 at its start, 1 at its end.
    float U = 0;  // Position on the second segment.
  };
  /// Where two segments cross, seen from above. `extend_t` and `extend_u` lengthen them at both
  /// ends, by that share of their length.
  static Crossing IntersectLineSegments(const Vector3& start1, const Vector3& end1, float extend_t,
                                        const Vector3& start2, const Vector3& end2, float extend_u);

  /// The inner control points of a smooth curve through n + 1 points: `out1` and `out2` receive one
  /// for each of the n segments.
  static void ComputeBezierSplineControlPoints(std::span<const Vector3> points,
                                               std::span<Vector3> out1, std::span<Vector3> out2);
  static Vector3 CubicBezierCurve(float t, const Vector3& p0, const Vector3& p1, const Vector3& p2,
                                  const Vector3& p3);

  static float TanhEx(float x, float trans_x, float trans_y, float scale_x, float scale_y);
  /// `percent` % of `total`, rounded toward zero.
  static int32_t GetPercent(int32_t percent, int32_t total);
  /// `current` turned toward `target` by at most `max_radians_delta`; a negative angle turns it
  /// away. Neither vector may be zero.
  static Vector3 RotateTowards(const Vector3& current, const Vector3& target,
                               float max_radians_delta);

  // `max` * `x` / `t`; the integer overload subtracts that from `max`. Halves are rounded to even.
  static int32_t NormalizeValue(float x, float t, float max);
  static int32_t NormalizeValue(int32_t x, int32_t t, int32_t max);
};

}  // namespace Pellix::inline Utils
