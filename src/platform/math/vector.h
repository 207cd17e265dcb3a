#pragma once

#include <cmath>

namespace Pellix::inline Platform {

// Vectors of single precision. The world is left-handed: x right, y up, z forward.
// `==` is tolerant: two vectors are equal when they lie less than 0.00001 apart.

/// The smallest squared distance at which two vectors no longer count as equal.
inline constexpr float EQUAL_SQR_DISTANCE = 9.99999944e-11F;
/// A vector that isn't longer than this counts as zero: it has no direction.
inline constexpr float ZERO_LENGTH = 1e-5F;

struct Vector2 {
  float X = 0, Y = 0;

  friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.X + b.X, a.Y + b.Y}; }
  friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.X - b.X, a.Y - b.Y}; }
  friend constexpr Vector2 operator*(Vector2 v, float f) { return {v.X * f, v.Y * f}; }
  friend constexpr bool operator==(Vector2 a, Vector2 b) {
    return Dot(a - b, a - b) < EQUAL_SQR_DISTANCE;
  }
  friend constexpr float Dot(Vector2 a, Vector2 b) { return a.X * b.X + a.Y * b.Y; }
};

struct Vector3 {
  float X = 0, Y = 0, Z = 0;

  static constexpr Vector3 Right() { return {1, 0, 0}; }
  static constexpr Vector3 Up() { return {0, 1, 0}; }
  static constexpr Vector3 Forward() { return {0, 0, 1}; }
  static constexpr Vector3 One() { return {1, 1, 1}; }

  constexpr Vector3& operator+=(const Vector3& v) { return *this = *this + v; }
  constexpr Vector3& operator-=(const Vector3& v) { return *this = *this - v; }
  constexpr Vector3& operator*=(float f) { return *this = *this * f; }

  friend constexpr Vector3 operator+(const Vector3& a, const Vector3& b) {
    return {a.X + b.X, a.Y + b.Y, a.Z + b.Z};
  }
  friend constexpr Vector3 operator-(const Vector3& a, const Vector3& b) {
    return {a.X - b.X, a.Y - b.Y, a.Z - b.Z};
  }
  friend constexpr Vector3 operator-(const Vector3& v) { return {-v.X, -v.Y, -v.Z}; }
  friend constexpr Vector3 operator*(const Vector3& v, float f) {
    return {v.X * f, v.Y * f, v.Z * f};
  }
  friend constexpr Vector3 operator/(const Vector3& v, float f) {
    return {v.X / f, v.Y / f, v.Z / f};
  }
  friend constexpr bool operator==(const Vector3& a, const Vector3& b) {
    return Dot(a - b, a - b) < EQUAL_SQR_DISTANCE;
  }
  friend constexpr float Dot(const Vector3& a, const Vector3& b) {
    return a.X * b.X + a.Y * b.Y + a.Z * b.Z;
  }
  friend constexpr Vector3 Cross(const Vector3& a, const Vector3& b) {
    return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
  }
  /// Component by component.
  friend constexpr Vector3 Scale(const Vector3& a, const Vector3& b) {
    return {a.X * b.X, a.Y * b.Y, a.Z * b.Z};
  }
};

struct Vector4 {
  float X = 0, Y = 0, Z = 0, W = 0;

  friend constexpr Vector4 operator-(const Vector4& a, const Vector4& b) {
    return {a.X - b.X, a.Y - b.Y, a.Z - b.Z, a.W - b.W};
  }
  friend constexpr float Dot(const Vector4& a, const Vector4& b) {
    return a.X * b.X + a.Y * b.Y + a.Z * b.Z + a.W * b.W;
  }
  friend constexpr bool operator==(const Vector4& a, const Vector4& b) {
    return Dot(a - b, a - b) < EQUAL_SQR_DISTANCE;
  }
};

/// Red, green, blue and opacity, each from 0 to 1.
struct Color {
  float R = 0, G = 0, B = 0, A = 1;
};

inline float Length(const Vector3& v) { return std::sqrt(Dot(v, v)); }
inline float Length(Vector2 v) { return std::sqrt(Dot(v, v)); }

/// Also false for vectors whose squares are too large for a float.
inline bool IsFinite(const Vector3& v) { return std::isfinite(Dot(v, v)); }

/// Unit length, or the zero vector when `v` has no direction.
inline Vector3 Normalized(const Vector3& v) {
  const float length = Length(v);
  return length > ZERO_LENGTH ? v / length : Vector3();
}

}  // namespace Pellix::inline Platform
