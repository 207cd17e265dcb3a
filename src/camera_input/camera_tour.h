#pragma once

#include <span>
#include <string>
#include <vector>

#include "platform/math/vector.h"

namespace Pellix {

/// Moves an eye and its point of interest at the same time, each along a smooth curve.
class CameraTour {
 public:
  /// Why these arguments are invalid; empty if they are valid.
  static std::string FindFault(std::span<const Vector3> eye_points,
                               std::span<const Vector3> poi_points, float units_per_second);

  /// `FindFault` must accept the arguments. The speed is that of the eye, measured along straight
  /// lines between its points.
  CameraTour(std::span<const Vector3> eye_points, std::span<const Vector3> poi_points,
             float units_per_second);

  void Advance(float dt);
  bool IsOver() const { return segment_ + 1 == eye_.Knots.size(); }
  Vector3 GetEye() const { return GetPoint(eye_); }
  Vector3 GetPoi() const { return GetPoint(poi_); }

 private:
  struct Curve {
    explicit Curve(std::span<const Vector3> knots);

    std::vector<Vector3> Knots;
    // The inner control points of each segment, a cubic Bezier curve.
    std::vector<Vector3> First;
    std::vector<Vector3> Second;
  };

  float GetSegmentLength() const { return Length(eye_.Knots[segment_ + 1] - eye_.Knots[segment_]); }
  Vector3 GetPoint(const Curve& curve) const;

  Curve eye_;
  Curve poi_;
  float speed_;
  size_t segment_ = 0;
  /// From the segment's start.
  float distance_ = 0;
};

}  // namespace Pellix
