/*
 * Computes angles, intersections, curves and scaled integers without keeping state between calls.
 * Results come back as return values, through a reference or in output spans. The intersection
 * functions report a miss through `IsHit`, and may have filled other fields by then. The spline
 * uses `SplineSolver` for x, y and z in turn; each `Solve` overwrites the previous result, so it
 * must be read out in between.
 */
#include "core/utils/math_utils.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/math/numbers.h"
#include "platform/math/quaternion.h"
#include "platform/math/trigonometry.h"
#include "platform/system/exception.h"

namespace Pellix::inline Utils {

namespace {

/// One coordinate of the spline: a tridiagonal system, solved by elimination.
class SplineSolver {
 public:
  // `segments` must be at least 1, because `Solve` writes a first and a last row in any case.
  explicit SplineSolver(size_t segments) : first_(segments), rows_(segments) {}

  /// `k`: the x, y or z of all points. `GetFirst` and `GetSecond` return it for control points.
  void Solve(const std::vector<float>& k) {
    const size_t n = rows_.size();
    // The inner rows make slope and curvature continuous where two segments meet. The first and
    // last rows, set below, instead let the curvature vanish at the ends of the curve.
    for (size_t i = 0; i < n; i++) rows_[i] = {1, 4, 1, 4 * k[i] + 2 * k[i + 1]};
    rows_[0] = {0, 2, 1, k[0] + 2 * k[1]};
    rows_[n - 1] = {2, 7, 0, 8 * k[n - 1] + k[n]};
    // Subtracting a multiple of the row above removes `Below` from each row. For the points 0, 1,
    // 2 the rows start as 2, 1 = 2 and 2, 7 = 10; the second becomes 6 = 8.
    for (size_t i = 1; i < n; i++) {
      if (rows_[i - 1].Diagonal == 0) throw Exception("Division by zero solving matrix");
      const float m = rows_[i].Below / rows_[i - 1].Diagonal;
      rows_[i].Diagonal -= m * rows_[i - 1].Above;
      rows_[i].Right -= m * rows_[i - 1].Right;
    }
    if (rows_[n - 1].Diagonal == 0) throw Exception("Division by zero computing last p1");
    first_[n - 1] = rows_[n - 1].Right / rows_[n - 1].Diagonal;
    // Backward, since each unknown needs the one after it. In the example, 8 / 6 = 1.333 comes
    // first, then (2 - 1.333) / 2 = 0.333. The test decrements `i`, so the body runs from n - 2
    // down to 0 without wrapping.
    for (size_t i = n - 1; i-- > 0;) {
      if (rows_[i].Diagonal == 0) throw Exception("Division by zero computing non-last p1");
      first_[i] = (rows_[i].Right - rows_[i].Above * first_[i + 1]) / rows_[i].Diagonal;
    }
  }

  float GetFirst(size_t i) const { return first_[i]; }
  // Needs the same `k` as the last `Solve`. Inner points lie halfway between this control point
  // and the next segment's first one, which keeps the slope continuous: 2 * 1 - 1.333 = 0.667 in
  // the example. The last segment has no successor and takes the midpoint of its first control
  // point and the end point.
  float GetSecond(const std::vector<float>& k, size_t i) const {
    const size_t n = rows_.size();
    return i + 1 < n ? 2 * k[i + 1] - first_[i + 1] : (k[n] + first_[n - 1]) / 2;
  }

 private:
  // One equation: the factors of the unknowns i - 1, i and i + 1, and the right-hand side.
  struct Row {
    float Below, Diagonal, Above, Right;
  };
  std::vector<float> first_;
  std::vector<Row> rows_;
};

}  // namespace

float MathUtils::CalculateAngleFacingUsingDirection(const Vector3& direction) {
  const float angle = AngleBetween(Vector3::Forward(), Flatten(direction));
  // The angle between two vectors has no sign, so X supplies it: (1, 0, 0) gives 90 and (-1, 0, 0)
  // gives -90.
  return direction.X < 0 ? -angle : angle;
}

void MathUtils::AngleBound360(float& angle) {
  // `fmod` keeps the sign: 725 becomes 5 and -725 becomes -5.
  if (angle > 360 || angle < -360) angle = std::fmod(angle, 360.0F);
}

void MathUtils::AngleBound180(float& angle) {
  // Once the angle is within 360 either way, a single turn is enough below: 630 becomes 270, then
  // -90.
  AngleBound360(angle);
  if (angle > 180) {
    angle -= 360;
  } else if (angle < -180) {
    angle += 360;
  }
}

MathUtils::SphereEntry MathUtils::IntersectLineSphere(const Vector3& origin, const Vector3& end,
                                                      const Vector3& center, float radius_squared) {
  SphereEntry entry;
  const float length = Length(end - origin);
  if (length == 0) return entry;
  const Vector3 direction = (end - origin) / length;
  const Vector3 from_center = origin - center;
  // Puts the line into the sphere's equation, which leaves a quadratic in the distance. From 0 to
  // 10 along x, with the center at 5 and a squared radius of 4, `b` is -5, the discriminant 4 and
  // the entry 5 - 2 = 3.
  const float b = Dot(direction, from_center);
  const float discriminant = b * b - Dot(from_center, from_center) + radius_squared;
  // Written as a negation so that NaN counts as a miss too.
  if (!(discriminant >= 0)) return entry;
  entry.Distance = -b - std::sqrt(discriminant);
  if (entry.Distance <= 0 || entry.Distance > length) return entry;
  entry.IsHit = true;
  entry.Part = entry.Distance / length;
  entry.Location = origin + direction * entry.Distance;
  return entry;
}

MathUtils::Crossing MathUtils::IntersectLineSegments(const Vector3& start1, const Vector3& end1,
                                                     float extend_t, const Vector3& start2,
                                                     const Vector3& end2, float extend_u) {
  Crossing crossing;
  const Vector3 d1 = end1 - start1;
  const Vector3 d2 = end2 - start2;
  const Vector3 gap = start2 - start1;
  const auto is_within = [](float part, float extension) {
    return IsWithin(part, -extension, 1 + extension);
  };
  if (d1.X != 0) {
    // Solves `start1 + T * d1 = start2 + U * d2` in x and z. A first segment from (0, 0) to (5, 0)
    // and a second from (1, -1) to (1, 3) give U = -5 / -20 = 0.25 and T = 1 / 5 = 0.2. A zero
    // denominator means parallel lines, which count as a miss even if they overlap.
    const float denominator = d1.Z * d2.X - d1.X * d2.Z;
    if (denominator == 0) return crossing;
    crossing.U = (d1.X * gap.Z - d1.Z * gap.X) / denominator;
    if (!is_within(crossing.U, extend_u)) return crossing;
    crossing.T = (gap.X + d2.X * crossing.U) / d1.X;
  } else {
    // The division by `d1.X` is impossible here, but x now depends on U alone, and z then gives T.
    if (d2.X == 0) return crossing;
    crossing.U = -gap.X / d2.X;
    if (!is_within(crossing.U, extend_u) || d1.Z == 0) return crossing;
    crossing.T = (gap.Z + d2.Z * crossing.U) / d1.Z;
  }
  crossing.IsHit = is_within(crossing.T, extend_t);
  return crossing;
}

void MathUtils::ComputeBezierSplineControlPoints(std::span<const Vector3> points,
                                                 std::span<Vector3> out1, std::span<Vector3> out2) {
  if (points.size() < 2) throw ArgumentException("A spline needs two points");
  const size_t segments = points.size() - 1;
  SplineSolver solver(segments);
  std::vector<float> coordinates(points.size());
  // Each coordinate is an independent system, so one solver serves all three. Both outputs need
  // room for `segments` elements.
  for (float Vector3::*coordinate : {&Vector3::X, &Vector3::Y, &Vector3::Z}) {
    std::ranges::transform(points, coordinates.begin(), coordinate);
    solver.Solve(coordinates);
    for (size_t i = 0; i < segments; i++) {
      out1[i].*coordinate = solver.GetFirst(i);
      out2[i].*coordinate = solver.GetSecond(coordinates, i);
    }
  }
}

Vector3 MathUtils::CubicBezierCurve(float t, const Vector3& p0, const Vector3& p1,
                                    const Vector3& p2, const Vector3& p3) {
  // The four weights add up to 1. At `t` = 0.5 they are 1/8, 3/8, 3/8 and 1/8. `t` isn't clamped.
  const float s = 1 - t;
  return p0 * (s * s * s) + p1 * (3 * s * s * t) + p2 * (3 * s * t * t) + p3 * (t * t * t);
}

float MathUtils::TanhEx(float x, float trans_x, float trans_y, float scale_x, float scale_y) {
  // The curve passes through (`trans_x`, `trans_y`) and stays within `scale_y` of `trans_y`.
  // `scale_x` must not be 0.
  return Tanh((x - trans_x) / scale_x) * scale_y + trans_y;
}

int32_t MathUtils::GetPercent(int32_t percent, int32_t total) {
  // Unsigned, so that an overflow wraps instead of being undefined.
  const auto product =
      static_cast<int32_t>(static_cast<uint32_t>(percent) * static_cast<uint32_t>(total));
  // Multiplying first keeps the fraction until the end: 15 % of 70 is 1050 / 100 = 10. At 100 %,
  // `total` can be up to 21474836 before the product leaves the range.
  return product / 100;
}

Vector3 MathUtils::RotateTowards(const Vector3& current, const Vector3& target,
                                 float max_radians_delta) {
  const float length = Length(current);
  const Vector3 from = current / length;
  // A negative angle reverses the target's direction, so turning away becomes turning toward the
  // opposite vector.
  const Vector3 to = target / (max_radians_delta < 0 ? -Length(target) : Length(target));
  const float angle = std::abs(max_radians_delta);
  const float cosine = Dot(from, to);
  if (std::abs(cosine - 1) < EPSILON) return current;
  // The rest of the turn fits into the step, so the target direction is taken exactly, with the
  // length of `current`. Rounding can push the cosine just past 1, where the arc cosine is
  // undefined; hence the clamp.
  if (angle >= Acos(std::clamp(cosine, -1.0F, 1.0F))) return to * length;
  Vector3 axis = Cross(from, to);
  if (std::abs(cosine + 1) < EPSILON) {
    // Opposite vectors determine no axis. This one isn't parallel to them.
    axis = std::abs(from.Z) > 1 - EPSILON ? Vector3::Up() : Vector3::Forward();
  }
  return Quaternion::FromAxis(angle * DEGREES_PER_RADIAN, axis) * current;
}

int32_t MathUtils::NormalizeValue(float x, float t, float max) {
  return Numbers::ToInt32(static_cast<float>(Numbers::RoundHalfEven(x / t * max)));
}

int32_t MathUtils::NormalizeValue(int32_t x, int32_t t, int32_t max) {
  const auto limit = static_cast<float>(max);
  // Counts down: `x` = 0 gives `max` and `x` = `t` gives 0. For 25 of 100 with `max` 10, 10 - 2.5
  // = 7.5 is rounded to 8.
  const float value = limit - limit * (static_cast<float>(x) / static_cast<float>(t));
  return Numbers::ToInt32(static_cast<float>(Numbers::RoundHalfEven(value)));
}

}  // namespace Pellix::inline Utils
