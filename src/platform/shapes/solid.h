#pragma once

#include <optional>

#include "platform/math/bounds.h"

namespace Pellix::inline Platform {

/// Where a ray hits a surface.
struct Impact {
  float Distance = 0;
  Vector3 Normal;
};

/// Replaces `nearest` by `other` if `other` is nearer or the only one.
inline void KeepNearer(std::optional<Impact>& nearest, const std::optional<Impact>& other) {
  if (other && (!nearest || other->Distance < nearest->Distance)) nearest = other;
}

/// A rotated box, or a capsule, which is all that lies within `Radius` of a segment of its y axis.
/// A sphere is a capsule whose segment has no length. Touching counts in all tests.
struct Solid {
  /// For a capsule, only Y may be above 0: half the length of its segment, without the caps.
  Vector3 HalfSize;
  /// 0 for a box.
  float Radius = 0;
  /// The centre and the unit axes.
  Affine Space = {};

  /// The capsule around the segment between two points, which must differ.
  static Solid Around(const Vector3& from, const Vector3& to, float radius);

  /// Whether a box's side or a capsule's radius is 0, negative or not a number.
  bool IsEmpty() const {
    return !(Radius > 0 || (HalfSize.X > 0 && HalfSize.Y > 0 && HalfSize.Z > 0));
  }
  Bounds GetBounds() const;

  /// Where a ray enters; none if it misses or starts inside. `direction` has unit length.
  std::optional<Impact> Cast(const Vector3& origin, const Vector3& direction) const;
  /// Like `Cast`, for a moving sphere with a `radius` above 0; none if it touches at the start.
  std::optional<Impact> CastSphere(const Vector3& origin, const Vector3& direction,
                                   float radius) const;
  bool TouchesSphere(const Vector3& center, float radius) const;
  /// The box is axis-aligned.
  bool TouchesBox(const Vector3& center, const Vector3& half_size) const;

 private:
  Vector3 ToLocal(const Vector3& v) const {
    return {Dot(v, Space.AxisX), Dot(v, Space.AxisY), Dot(v, Space.AxisZ)};
  }
  bool BoxTouchesBox(const Vector3& offset, const Vector3& half_size) const;
  bool CapsuleTouchesBox(const Vector3& offset, const Vector3& half_size) const;
};

}  // namespace Pellix::inline Platform
