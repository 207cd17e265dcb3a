/*
 * Checks the points of a camera tour and moves along them. `Advance` turns time into a segment and
 * a distance within it, and `GetPoint` evaluates either curve there, so the eye and the point of
 * interest share one progress.
 */
#include "camera_input/camera_tour.h"

#include <algorithm>

#include "core/utils/math_utils.h"
#include "platform/text/format.h"

namespace Pellix {

std::string CameraTour::FindFault(std::span<const Vector3> eye_points,
                                  std::span<const Vector3> poi_points, float units_per_second) {
  // Written as a negation so that NaN is refused too.
  if (!(units_per_second > 0)) {
    return Format("Cannot tour with invalid speed: {0}", units_per_second);
  }
  if (eye_points.size() < 2) {
    return Format("Cannot tour with too few eye points: {0}", eye_points.size());
  }
  if (eye_points.size() != poi_points.size()) {
    return Format("Cannot tour without the same number of eye ({0}) and poi ({1}) points",
                  eye_points.size(), poi_points.size());
  }
  for (const std::span<const Vector3> points : {eye_points, poi_points}) {
    // Two equal eye points in a row would make a segment of length 0, by which `GetPoint` would
    // divide.
    if (std::adjacent_find(points.begin(), points.end()) != points.end()) {
      return "Cannot tour over adjacent identical points";
    }
  }
  return "";
}

// A curve through n knots has n - 1 segments. Without knots that size would wrap around, hence the
// need for `FindFault` beforehand.
CameraTour::Curve::Curve(std::span<const Vector3> knots)
    : Knots(knots.begin(), knots.end()), First(knots.size() - 1), Second(knots.size() - 1) {
  MathUtils::ComputeBezierSplineControlPoints(Knots, First, Second);
}

CameraTour::CameraTour(std::span<const Vector3> eye_points, std::span<const Vector3> poi_points,
                       float units_per_second)
    : eye_(eye_points), poi_(poi_points), speed_(units_per_second) {}

void CameraTour::Advance(float dt) {
  distance_ += speed_ * dt;
  // The rest of a step carries over: at distance 3 of a segment of length 4, a step of 2 leads to
  // distance 1 in the next. `IsOver` must be tested first, since no segment follows the last knot.
  while (!IsOver() && distance_ > GetSegmentLength()) {
    distance_ -= GetSegmentLength();
    segment_++;
  }
}

Vector3 CameraTour::GetPoint(const Curve& curve) const {
  if (IsOver()) return curve.Knots.back();
  // Both curves use the eye's fraction, so the two points pass their knots together.
  return MathUtils::CubicBezierCurve(distance_ / GetSegmentLength(), curve.Knots[segment_],
                                     curve.First[segment_], curve.Second[segment_],
                                     curve.Knots[segment_ + 1]);
}

}  // namespace Pellix
