#pragma once

#include <optional>

#include "platform/shapes/solid.h"

namespace Pellix::inline Platform {

/// What meshes are made of. It has two sides and an area; the tests are those of `Solid`.
struct Triangle {
  Vector3 A, B, C;

  /// Of length 1; zero if the corners enclose nothing.
  Vector3 GetNormal() const;

  /// Of a ray if `radius` is 0. The sphere must not touch the triangle at the start.
  std::optional<Impact> CastSphere(const Vector3& origin, const Vector3& direction,
                                   float radius) const;
  bool TouchesSphere(const Vector3& center, float radius) const;
  bool TouchesBox(const Vector3& center, const Vector3& half_size) const;
};

}  // namespace Pellix::inline Platform
