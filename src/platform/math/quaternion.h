#pragma once

#include "platform/math/vector.h"

namespace Pellix::inline Platform {

/// A rotation. Angles are degrees; Euler angles turn about z, then x, then y of the world.
struct Quaternion {
  float X = 0, Y = 0, Z = 0, W = 1;

  static Quaternion FromEuler(const Vector3& angles);
  /// The identity when `axis` has no direction.
  static Quaternion FromAxis(float degrees, const Vector3& axis);
  /// Turns the z axis to `forward`, and the y axis as close to `up` as that allows; the identity
  /// when `forward` has no direction.
  static Quaternion Look(const Vector3& forward, const Vector3& up = Vector3::Up());

  /// Each angle in [0, 360). At x = 90 or 270, where z and y turn about the same axis, z is 0.
  Vector3 ToEuler() const;
  Quaternion Inverse() const { return {-X, -Y, -Z, W}; }
  Quaternion Normalized() const;

  /// Turns by `b` first, then by `a`.
  friend constexpr Quaternion operator*(const Quaternion& a, const Quaternion& b) {
    return {a.W * b.X + a.X * b.W + a.Y * b.Z - a.Z * b.Y,
            a.W * b.Y + a.Y * b.W + a.Z * b.X - a.X * b.Z,
            a.W * b.Z + a.Z * b.W + a.X * b.Y - a.Y * b.X,
            a.W * b.W - a.X * b.X - a.Y * b.Y - a.Z * b.Z};
  }
  friend constexpr Vector3 operator*(const Quaternion& q, const Vector3& v) {
    const Vector3 axis{q.X, q.Y, q.Z};
    const Vector3 t = Cross(axis, v) * 2;
    return v + t * q.W + Cross(axis, t);
  }
  friend constexpr float Dot(const Quaternion& a, const Quaternion& b) {
    return a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W;
  }
};

/// Interpolates along the shorter arc; `t` is limited to the range from 0 to 1.
Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t);

/// `t` is limited to the range from 0 to 1.
Vector3 Lerp(const Vector3& a, const Vector3& b, float t);

/// From 0 to 180 degrees; 90 when either vector has no direction.
float AngleBetween(const Vector3& a, const Vector3& b);

}  // namespace Pellix::inline Platform
