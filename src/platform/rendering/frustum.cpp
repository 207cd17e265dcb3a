/*
 * Turns a projection into six planes and tests boxes against them, to skip what can't be seen.
 */
#include "platform/rendering/frustum.h"

namespace Pellix::inline Platform {

Frustum::Frustum(const Matrix4& projection) {
  const auto& columns = projection.Columns;
  // A point is visible if -w ≤ x ≤ w after projection, and likewise for y and z. Each plane is the
  // matrix's W row plus or minus another row.
  const auto plane = [&](float Vector4::*part, float sign) {
    const auto combine = [&](const Vector4& column) { return column.W + sign * (column.*part); };
    return Vector4{combine(columns[0]), combine(columns[1]), combine(columns[2]),
                   combine(columns[3])};
  };
  planes_ = {plane(&Vector4::X, 1),  plane(&Vector4::X, -1), plane(&Vector4::Y, 1),
             plane(&Vector4::Y, -1), plane(&Vector4::Z, 1),  plane(&Vector4::Z, -1)};
}

bool Frustum::Touches(const Bounds& bounds) const {
  for (const Vector4& plane : planes_) {
    const Vector3 normal{plane.X, plane.Y, plane.Z};
    // The box's reach towards the plane, whichever way the plane faces.
    const Vector3 size{std::abs(plane.X), std::abs(plane.Y), std::abs(plane.Z)};
    // Written so that NaN lies outside.
    if (!(Dot(normal, bounds.Center) + Dot(size, bounds.HalfSize) + plane.W >= 0)) return false;
  }
  return true;
}

}  // namespace Pellix::inline Platform
