#pragma once

#include <cmath>

#include "platform/math/affine.h"

namespace Pellix::inline Platform {

/// An axis-aligned box.
struct Bounds {
  Vector3 Center;
  Vector3 HalfSize;

  Vector3 GetMin() const { return Center - HalfSize; }
  Vector3 GetMax() const { return Center + HalfSize; }

  /// Transforms the box; the result is the smallest axis-aligned box around it.
  Bounds PlacedBy(const Affine& placement) const {
    const auto reach = [&](float Vector3::*axis) {
      return std::abs(placement.AxisX.*axis) * HalfSize.X +
             std::abs(placement.AxisY.*axis) * HalfSize.Y +
             std::abs(placement.AxisZ.*axis) * HalfSize.Z;
    };
    return {placement * Center, {reach(&Vector3::X), reach(&Vector3::Y), reach(&Vector3::Z)}};
  }
};

/// Computes the smallest axis-aligned box around all boxes and points that are added.
class Box {
 public:
  void Add(const Bounds& bounds) {
    low_ = is_empty_ ? bounds.GetMin() : Lesser(low_, bounds.GetMin());
    high_ = is_empty_ ? bounds.GetMax() : -Lesser(-high_, -bounds.GetMax());
    is_empty_ = false;
  }
  void Add(const Vector3& point) { Add(Bounds{point, {}}); }
  Bounds GetBounds() const { return {(low_ + high_) * 0.5F, (high_ - low_) * 0.5F}; }

 private:
  static constexpr Vector3 Lesser(const Vector3& a, const Vector3& b) {
    return {a.X < b.X ? a.X : b.X, a.Y < b.Y ? a.Y : b.Y, a.Z < b.Z ? a.Z : b.Z};
  }

  bool is_empty_ = true;
  Vector3 low_;
  Vector3 high_;
};

}  // namespace Pellix::inline Platform
