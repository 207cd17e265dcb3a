#pragma once

#include <optional>

#include "platform/shapes/solid.h"

namespace Pellix::inline Platform {

/// A triangle with two sides and an area. Its tests behave like those of `Solid`.
struct Triangle {
  Vector3 A, B, C;

  /// Of length 1; zero if the corners enclose nothing.
  Vector3 GetNormal() const;

  /// Casts a ray if `radius` is 0. A sphere must not touch the triangle at the start.
  std::optional<Impact> CastSphere(const Vector3& origin, const Vector3& direction,
                                   float radius) const;
  bool TouchesSphere(const Vector3& center, float radius) const;
  bool TouchesBox(const Vector3& center, const Vector3& half_size) const;
};

}  // namespace Pellix::inline Platform
