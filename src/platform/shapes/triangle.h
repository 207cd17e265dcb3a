#pragma once

#include <optional>

#include "platform/shapes/solid.h"

namespace Pellix::inline Platform {

/// A triangle that is hit from both sides. For its casts and touch tests, see `Solid`; they only
/// work if the triangle has an area.
struct Triangle {
  Vector3 A, B, C;

  /// Of length 1; zero if the triangle has no area.
  Vector3 GetNormal() const;

  /// Casts a ray if `radius` is 0. A sphere must not touch the triangle at the start.
  std::optional<Impact> CastSphere(const Vector3& origin, const Vector3& direction,
                                   float radius) const;
  bool TouchesSphere(const Vector3& center, float radius) const;
  bool TouchesBox(const Vector3& center, const Vector3& half_size) const;
};

}  // namespace Pellix::inline Platform
