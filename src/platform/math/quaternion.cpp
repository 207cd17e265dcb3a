#include "platform/math/quaternion.h"

#include <algorithm>

#include "platform/math/trigonometry.h"

namespace Pellix::inline Platform {

namespace {

/// The rotation whose matrix has these unit columns.
Quaternion FromAxes(const Vector3& x, const Vector3& y, const Vector3& z) {
  // Divides by one of the larger components, since the others may be near 0.
  const float trace = x.X + y.Y + z.Z;
  if (trace > 0) {
    const float s = std::sqrt(trace + 1) * 2;
    return {(y.Z - z.Y) / s, (z.X - x.Z) / s, (x.Y - y.X) / s, s / 4};
  }
  if (x.X >= y.Y && x.X >= z.Z) {
    const float s = std::sqrt(1 + x.X - y.Y - z.Z) * 2;
    return {s / 4, (y.X + x.Y) / s, (z.X + x.Z) / s, (y.Z - z.Y) / s};
  }
  if (y.Y >= z.Z) {
    const float s = std::sqrt(1 + y.Y - x.X - z.Z) * 2;
    return {(y.X + x.Y) / s, s / 4, (z.Y + y.Z) / s, (z.X - x.Z) / s};
  }
  const float s = std::sqrt(1 + z.Z - x.X - y.Y) * 2;
  return {(z.X + x.Z) / s, (z.Y + y.Z) / s, s / 4, (x.Y - y.X) / s};
}

float ToPositiveDegrees(float radians) {
  const float degrees = radians * DEGREES_PER_RADIAN;
  // A tiny negative angle would round up to 360 itself.
  return degrees < 0 && degrees + 360 < 360 ? degrees + 360 : std::max(degrees, 0.0F);
}

}  // namespace

Quaternion Quaternion::FromEuler(const Vector3& angles) {
  return FromAxis(angles.Y, Vector3::Up()) * FromAxis(angles.X, Vector3::Right()) *
         FromAxis(angles.Z, Vector3::Forward());
}

Quaternion Quaternion::FromAxis(float degrees, const Vector3& axis) {
  const float half = degrees * RADIANS_PER_DEGREE / 2;
  const Vector3 unit = Platform::Normalized(axis);
  if (Dot(unit, unit) == 0) return {};
  const Vector3 v = unit * Sin(half);
  return {v.X, v.Y, v.Z, Cos(half)};
}

Quaternion Quaternion::Look(const Vector3& forward, const Vector3& up) {
  const Vector3 z = Platform::Normalized(forward);
  if (Dot(z, z) == 0) return {};
  Vector3 x = Platform::Normalized(Cross(up, z));
  // `forward` is parallel to `up`: any other axis is as good.
  if (Dot(x, x) == 0) x = std::abs(z.X) < 0.9F ? Vector3::Right() : Vector3::Forward();
  const Vector3 y = Platform::Normalized(Cross(z, x));
  return FromAxes(Cross(y, z), y, z);
}

Vector3 Quaternion::ToEuler() const {
  const Vector3 x = *this * Vector3::Right();
  const Vector3 y = *this * Vector3::Up();
  const Vector3 z = *this * Vector3::Forward();
  // Near x = 90 or 270 an arc sine would lose half its digits; the quotient in `Atan2` keeps them.
  const float cosine = std::sqrt(x.Y * x.Y + y.Y * y.Y);
  if (cosine < 1e-4F) {
    return {z.Y < 0 ? 90.0F : 270.0F, ToPositiveDegrees(Atan2(-x.Z, x.X)), 0};
  }
  return {ToPositiveDegrees(Atan2(-z.Y, cosine)), ToPositiveDegrees(Atan2(z.X, z.Z)),
          ToPositiveDegrees(Atan2(x.Y, y.Y))};
}

Quaternion Quaternion::Normalized() const {
  const float length = std::sqrt(Dot(*this, *this));
  if (!(length > 0)) return {};
  return {X / length, Y / length, Z / length, W / length};
}

Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t) {
  t = std::clamp(t, 0.0F, 1.0F);
  float cosine = Dot(a, b);
  const float sign = cosine < 0 ? -1.0F : 1.0F;
  cosine *= sign;
  float from = 1 - t;
  float to = t;
  // For nearly equal rotations, `Sin(angle)` is near 0, and linear weights are as good.
  if (cosine < 0.9995F) {
    const float angle = Acos(cosine);
    from = Sin(from * angle) / Sin(angle);
    to = Sin(to * angle) / Sin(angle);
  }
  to *= sign;
  return Quaternion{a.X * from + b.X * to, a.Y * from + b.Y * to, a.Z * from + b.Z * to,
                    a.W * from + b.W * to}
      .Normalized();
}

Vector3 Lerp(const Vector3& a, const Vector3& b, float t) {
  return a + (b - a) * std::clamp(t, 0.0F, 1.0F);
}

float AngleBetween(const Vector3& a, const Vector3& b) {
  const float cosine = Dot(Normalized(a), Normalized(b));
  return Acos(std::clamp(cosine, -1.0F, 1.0F)) * DEGREES_PER_RADIAN;
}

}  // namespace Pellix::inline Platform
