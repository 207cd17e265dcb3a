#pragma once

#include <array>

#include "platform/math/bounds.h"
#include "platform/rendering/matrix4.h"

namespace Pellix::inline Platform {

/// The volume that a projection shows.
class Frustum {
 public:
  Frustum() = default;
  explicit Frustum(const Matrix4& projection);

  /// True for every box that is partly inside, and for some outside.
  bool Touches(const Bounds& bounds) const;

 private:
  /// For each point (x, y, z) inside, x · X + y · Y + z · Z + W is positive.
  std::array<Vector4, 6> planes_;
};

}  // namespace Pellix::inline Platform
