#pragma once

#include "platform/math/quaternion.h"
#include "platform/math/vector.h"

namespace Pellix::inline Platform {

/// A placement as a matrix: where the unit axes and the origin of one space lie in another.
struct Affine {
  Vector3 AxisX = {1, 0, 0};
  Vector3 AxisY = {0, 1, 0};
  Vector3 AxisZ = {0, 0, 1};
  Vector3 Origin;

  static Affine Place(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
    const float x2 = rotation.X + rotation.X;
    const float y2 = rotation.Y + rotation.Y;
    const float z2 = rotation.Z + rotation.Z;
    const float xx = rotation.X * x2;
    const float yy = rotation.Y * y2;
    const float zz = rotation.Z * z2;
    const float xy = rotation.X * y2;
    const float xz = rotation.X * z2;
    const float yz = rotation.Y * z2;
    const float wx = rotation.W * x2;
    const float wy = rotation.W * y2;
    const float wz = rotation.W * z2;
    return {Vector3{1 - yy - zz, xy + wz, xz - wy} * scale.X,
            Vector3{xy - wz, 1 - xx - zz, yz + wx} * scale.Y,
            Vector3{xz + wy, yz - wx, 1 - xx - yy} * scale.Z, position};
  }

  /// Transforms a direction: ignores `Origin`.
  Vector3 TurnAndScale(const Vector3& v) const { return AxisX * v.X + AxisY * v.Y + AxisZ * v.Z; }
  Vector3 operator*(const Vector3& point) const { return TurnAndScale(point) + Origin; }
  /// Applies `inner` first, then this.
  Affine operator*(const Affine& inner) const {
    return {TurnAndScale(inner.AxisX), TurnAndScale(inner.AxisY), TurnAndScale(inner.AxisZ),
            *this * inner.Origin};
  }

  /// The inverse of `TurnAndScale`; the zero vector if a scale of 0 has no inverse.
  Vector3 UndoTurnAndScale(const Vector3& v) const {
    const Vector3 yz = Cross(AxisY, AxisZ);
    const float volume = Dot(AxisX, yz);
    if (volume == 0) return {};
    return Vector3{Dot(v, yz), Dot(v, Cross(AxisZ, AxisX)), Dot(v, Cross(AxisX, AxisY))} / volume;
  }
};

}  // namespace Pellix::inline Platform
