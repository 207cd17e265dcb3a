#pragma once

#include <algorithm>

#include "platform/math/vector.h"
#include "platform/text/enum_table.h"

namespace Pellix::inline Tweens {

/// The easing equations that content can choose.
PELLIX_ENUM(EaseType, None, Linear, Custom, QuadIn, QuadOut, QuadInOut, CubicIn, CubicOut,
            CubicInOut, QuartIn, QuartOut, QuartInOut, QuintIn, QuintOut, QuintInOut, SineIn,
            SineOut, SineInOut, ExpoIn, ExpoOut, ExpoInOut, CircIn, CircOut, CircInOut);

/// The value at time `t` of a transition that begins with `b` and changes it by `c` within `d`.
using EasingDelegate = float (*)(float t, float b, float c, float d);

/// Easing equations. `d` must be above 0, and `t` from 0 to `d`: beyond, some results are NaN.
class Easing {
 public:
  using EaseType = Tweens::EaseType;

  static float Linear(float t, float b, float c, float d);
  static float AlwaysStart(float t, float b, float c, float d);
  static float AlwaysFinal(float t, float b, float c, float d);

#define PELLIX_EASINGS(Name)                                        \
  static float Name##EaseIn(float t, float b, float c, float d);    \
  static float Name##EaseOut(float t, float b, float c, float d);   \
  static float Name##EaseInOut(float t, float b, float c, float d); \
  /* Out over the first half, In over the second. */                \
  static float Name##EaseOutIn(float t, float b, float c, float d)
  PELLIX_EASINGS(Quad);
  PELLIX_EASINGS(Cubic);
  PELLIX_EASINGS(Quart);
  PELLIX_EASINGS(Quint);
  PELLIX_EASINGS(Sine);
  PELLIX_EASINGS(Expo);
  PELLIX_EASINGS(Circ);
  PELLIX_EASINGS(Elastic);
  PELLIX_EASINGS(Bounce);
  PELLIX_EASINGS(Back);
#undef PELLIX_EASINGS

  /// Null for `None`, `Custom` and invalid values.
  static EasingDelegate GetDelegate(EaseType type);
};

/// Eases every component alike, from `a` to `b`, with `ratio` clamped to 0 to 1. `type` must not be
/// `None` or `Custom`.
class VectorEasing {
 public:
  static Vector2 Ease(EaseType type, const Vector2& a, const Vector2& b, float ratio) {
    const Curve curve(type, ratio);
    return {curve(a.X, b.X), curve(a.Y, b.Y)};
  }
  static Vector3 Ease(EaseType type, const Vector3& a, const Vector3& b, float ratio) {
    const Curve curve(type, ratio);
    return {curve(a.X, b.X), curve(a.Y, b.Y), curve(a.Z, b.Z)};
  }
  static Vector4 Ease(EaseType type, const Vector4& a, const Vector4& b, float ratio) {
    const Curve curve(type, ratio);
    return {curve(a.X, b.X), curve(a.Y, b.Y), curve(a.Z, b.Z), curve(a.W, b.W)};
  }

 private:
  class Curve {
   public:
    Curve(EaseType type, float ratio)
        : ease_(Easing::GetDelegate(type)), ratio_(std::clamp(ratio, 0.0F, 1.0F)) {}
    float operator()(float a, float b) const { return ease_(ratio_, a, b - a, 1); }

   private:
    EasingDelegate ease_;
    float ratio_;
  };
};

}  // namespace Pellix::inline Tweens
