#pragma once

#include <array>
#include <cmath>

#include "platform/rendering/matrix4.h"

namespace Pellix::inline Platform {

/// A box along the axes of its space.
struct Bounds {
  Vector3 Center;
  Vector3 HalfSize;

  /// The smallest such box of the space around `placement` that holds this one.
  Bounds PlacedBy(const Affine& placement) const {
    const auto reach = [&](float Vector3::*axis) {
      return std::abs(placement.AxisX.*axis) * HalfSize.X +
             std::abs(placement.AxisY.*axis) * HalfSize.Y +
             std::abs(placement.AxisZ.*axis) * HalfSize.Z;
    };
    return {placement * Center, {reach(&Vector3::X), reach(&Vector3::Y), reach(&Vector3::Z)}};
  }
};

/// What a projection shows.
class Frustum {
 public:
  Frustum() = default;
  explicit Frustum(const Matrix4& projection);

  /// True for every box of which a part is inside, and for a few close to it.
  bool Touches(const Bounds& bounds) const;

 private:
  /// Inside, x · X + y · Y + z · Z + W is positive.
  std::array<Vector4, 6> planes_;
};

}  // namespace Pellix::inline Platform
