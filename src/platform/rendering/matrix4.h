#pragma once

#include "platform/math/affine.h"

namespace Pellix::inline Platform {

/// A projection, a transformation before it, or both. Cameras look along z; what they show lies
/// within -1 and 1 on all axes after the division by w.
struct Matrix4 {
  Vector4 Columns[4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

  /// `field_of_view`: vertical, in degrees.
  static Matrix4 Perspective(float field_of_view, float aspect, float near, float far);
  static Matrix4 Orthographic(float half_width, float half_height, float near, float far);
  /// From world space into the local space of an object with this position and rotation.
  static Matrix4 View(const Vector3& position, const Quaternion& rotation);

  Vector4 operator*(const Vector4& v) const;
  /// Applies `inner` first, then this.
  Matrix4 operator*(const Matrix4& inner) const;
};

}  // namespace Pellix::inline Platform
