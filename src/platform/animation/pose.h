#pragma once

#include <vector>

#include "platform/math/quaternion.h"

namespace Pellix::inline Platform {

/// An object's offset from its rest pose.
struct Displacement {
  Vector3 Move;
  Quaternion Turn;
  Vector3 Stretch = Vector3::One();
  // All below only applies to objects on a canvas. `Growth` is added to the rectangle's size.
  Vector2 Growth;
  float Opacity = 1;
  /// Multiplies the colour of the object's graphic.
  Vector3 Tint = Vector3::One();
  /// Above 0 the object is active, below 0 inactive; at 0 it keeps its original state.
  float Switch = 0;
};

/// The offsets of all objects in `AnimatorController::GetObjects()`, in that order.
using Pose = std::vector<Displacement>;

// With `t` at 0 the result is `a`, at 1 it is `b`.

inline float Mix(float a, float b, float t) { return a + (b - a) * t; }
inline Vector2 Mix(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }
inline Vector3 Mix(const Vector3& a, const Vector3& b, float t) { return a + (b - a) * t; }
/// Cheaper than `Slerp`; the speed varies a little within wide turns.
inline Quaternion Mix(const Quaternion& a, const Quaternion& b, float t) {
  const float s = Dot(a, b) < 0 ? -t : t;  // The shorter way round.
  const float r = 1 - t;
  return Quaternion{a.X * r + b.X * s, a.Y * r + b.Y * s, a.Z * r + b.Z * s, a.W * r + b.W * s}
      .Normalized();
}
inline Displacement Mix(const Displacement& a, const Displacement& b, float t) {
  return {Mix(a.Move, b.Move, t),     Mix(a.Turn, b.Turn, t),       Mix(a.Stretch, b.Stretch, t),
          Mix(a.Growth, b.Growth, t), Mix(a.Opacity, b.Opacity, t), Mix(a.Tint, b.Tint, t),
          Mix(a.Switch, b.Switch, t)};
}

/// Adds the offset `b` to `a`. The `Switch` of `b` wins unless it is 0.
inline Displacement Combine(const Displacement& a, const Displacement& b) {
  return {a.Move + b.Move,
          a.Turn * b.Turn,
          Scale(a.Stretch, b.Stretch),
          a.Growth + b.Growth,
          a.Opacity * b.Opacity,
          Scale(a.Tint, b.Tint),
          b.Switch != 0 ? b.Switch : a.Switch};
}

}  // namespace Pellix::inline Platform
