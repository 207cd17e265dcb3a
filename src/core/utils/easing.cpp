/*
 * Computes eased values between a start and an end, and finds the function for an `EaseType`. In
 * every function `t` is the time elapsed, `b` the start value, `c` the total change (not the end
 * value) and `d` the duration. `t` and `d` share one unit, `t` is meant to run from 0 to `d`, and
 * `d` must not be 0 wherever it divides. Most functions first scale `t` to 0..1, or to 0..2 if
 * they join two halves, then shape it, multiply by `c` and add `b`.
 */
#include "core/utils/easing.h"

#include <cmath>
#include <iterator>

#include "platform/math/trigonometry.h"

namespace Pellix::inline Tweens {

namespace {

constexpr float kHalfPi = 1.5707964F;
constexpr float kTwoPi = 6.2831855F;
// Makes the back curves swing about 10% of `c` beyond the range.
constexpr float kOvershoot = 1.70158F;
// The in-out curve halves each part, which would halve the swing as well. The larger factor brings
// it back to about 10% of `c`.
constexpr float kOvershootInOut = 1.70158F * 1.525F;

}  // namespace

// With `b` = 10, `c` = 20 and `d` = 4, a `t` of 1 gives 20 * 1 / 4 + 10 = 15.
float Easing::Linear(float t, float b, float c, float d) { return c * t / d + b; }
float Easing::AlwaysStart(float, float b, float, float) { return b; }
float Easing::AlwaysFinal(float, float b, float c, float) { return b + c; }

float Easing::QuadEaseIn(float t, float b, float c, float d) {
  t /= d;
  return c * t * t + b;
}
float Easing::QuadEaseOut(float t, float b, float c, float d) {
  t /= d;
  return -c * t * (t - 2) + b;
}
// `t` now runs from 0 to 2, and both halves meet at `c / 2` when it is 1. With `b` = 0, `c` = 100
// and `d` = 2, a `t` of 0.5 gives 12.5 and 1.5 gives 87.5.
float Easing::QuadEaseInOut(float t, float b, float c, float d) {
  t /= d / 2;
  if (t < 1) return c / 2 * t * t + b;
  t -= 1;
  return -c / 2 * (t * (t - 2) - 1) + b;
}

float Easing::CubicEaseIn(float t, float b, float c, float d) {
  t /= d;
  return c * t * t * t + b;
}
float Easing::CubicEaseOut(float t, float b, float c, float d) {
  // Shifts the time to -1..0, where the cube rises from -1 to 0; adding 1 makes that 0 to 1.
  t = t / d - 1;
  return c * (t * t * t + 1) + b;
}
float Easing::CubicEaseInOut(float t, float b, float c, float d) {
  t /= d / 2;
  if (t < 1) return c / 2 * t * t * t + b;
  t -= 2;
  return c / 2 * (t * t * t + 2) + b;
}

float Easing::QuartEaseIn(float t, float b, float c, float d) {
  t /= d;
  return c * t * t * t * t + b;
}
float Easing::QuartEaseOut(float t, float b, float c, float d) {
  t = t / d - 1;
  // An even power loses the sign of `t` and falls from 1 to 0 here, so the result is negated,
  // unlike in the cubic and quintic curves.
  return -c * (t * t * t * t - 1) + b;
}
float Easing::QuartEaseInOut(float t, float b, float c, float d) {
  t /= d / 2;
  if (t < 1) return c / 2 * t * t * t * t + b;
  t -= 2;
  return -c / 2 * (t * t * t * t - 2) + b;
}

float Easing::QuintEaseIn(float t, float b, float c, float d) {
  t /= d;
  return c * t * t * t * t * t + b;
}
float Easing::QuintEaseOut(float t, float b, float c, float d) {
  t = t / d - 1;
  return c * (t * t * t * t * t + 1) + b;
}
float Easing::QuintEaseInOut(float t, float b, float c, float d) {
  t /= d / 2;
  if (t < 1) return c / 2 * t * t * t * t * t + b;
  t -= 2;
  return c / 2 * (t * t * t * t * t + 2) + b;
}

// A quarter of a cosine wave; the in-out version uses half a wave, which is flat at both ends.
float Easing::SineEaseIn(float t, float b, float c, float d) {
  return c - c * Cos(t / d * kHalfPi) + b;
}
float Easing::SineEaseOut(float t, float b, float c, float d) {
  return c * Sin(t / d * kHalfPi) + b;
}
float Easing::SineEaseInOut(float t, float b, float c, float d) {
  return -c / 2 * (Cos(PI * t / d) - 1) + b;
}

float Easing::ExpoEaseIn(float t, float b, float c, float d) {
  // The power is still 1/1024 at the start, so without this case the curve would begin slightly
  // off `b`. `ExpoEaseOut` does the same at its end.
  return t == 0 ? b : c * Exp2(10 * (t / d - 1)) + b;
}
float Easing::ExpoEaseOut(float t, float b, float c, float d) {
  return t == d ? b + c : c * (1 - Exp2(-10 * (t / d))) + b;
}
float Easing::ExpoEaseInOut(float t, float b, float c, float d) {
  if (t == 0) return b;
  if (t == d) return b + c;
  t /= d / 2;
  if (t < 1) return c / 2 * Exp2(10 * (t - 1)) + b;
  return c / 2 * (2 - Exp2(-10 * (t - 1))) + b;
}

float Easing::CircEaseIn(float t, float b, float c, float d) {
  t /= d;
  // The root needs `t` within -1..1, so a time beyond `d` gives NaN.
  return -c * (std::sqrt(1 - t * t) - 1) + b;
}
float Easing::CircEaseOut(float t, float b, float c, float d) {
  t = t / d - 1;
  return c * std::sqrt(1 - t * t) + b;
}
float Easing::CircEaseInOut(float t, float b, float c, float d) {
  t /= d / 2;
  if (t < 1) return -c / 2 * (std::sqrt(1 - t * t) - 1) + b;
  t -= 2;
  return c / 2 * (std::sqrt(1 - t * t) + 1) + b;
}

float Easing::ElasticEaseIn(float t, float b, float c, float d) {
  t /= d;
  if (t == 1) return b + c;
  // The period is in the unit of `d`, so the scaled time is multiplied by `d` again inside the
  // sine. The shift by a quarter period puts the sine at -1 when the shifted time is 0, which
  // makes the curve arrive at `b + c`.
  const float period = 0.3F * d;
  t -= 1;
  return -(c * Exp2(10 * t) * Sin((t * d - period / 4) * kTwoPi / period)) + b;
}
float Easing::ElasticEaseOut(float t, float b, float c, float d) {
  t /= d;
  if (t == 1) return b + c;
  const float period = 0.3F * d;
  return c * Exp2(-10 * t) * Sin((t * d - period / 4) * kTwoPi / period) + c + b;
}
float Easing::ElasticEaseInOut(float t, float b, float c, float d) {
  t /= d / 2;
  if (t == 2) return b + c;
  const float period = 0.45F * d;
  // Must be read before `t` is shifted to -1..1. At the middle the sine is -1, and both branches
  // give `b + c / 2`.
  const bool is_in = t < 1;
  t -= 1;
  const float wave = Sin((t * d - period / 4) * kTwoPi / period);
  return is_in ? -0.5F * (c * Exp2(10 * t) * wave) + b : c * Exp2(-10 * t) * wave * 0.5F + c + b;
}

// Four parabolas with the same curvature. 7.5625 is 2.75 squared, so the first reaches `c` exactly
// at 1 / 2.75. The others dip to 75%, 93.75% and 98.4375% of `c`, and each starts at `c`, where
// the one before it ended.
float Easing::BounceEaseOut(float t, float b, float c, float d) {
  t /= d;
  if (t < 1 / 2.75F) return c * (7.5625F * t * t) + b;
  if (t < 2 / 2.75F) {
    t -= 1.5F / 2.75F;
    return c * (7.5625F * t * t + 0.75F) + b;
  }
  if (t < 2.5F / 2.75F) {
    t -= 2.25F / 2.75F;
    return c * (7.5625F * t * t + 0.9375F) + b;
  }
  t -= 2.625F / 2.75F;
  return c * (7.5625F * t * t + 0.984375F) + b;
}
float Easing::BounceEaseIn(float t, float b, float c, float d) {
  // The out curve played backwards and turned upside down. It is computed from 0, so `b` is added
  // only once.
  return c - BounceEaseOut(d - t, 0, c, d) + b;
}
float Easing::BounceEaseInOut(float t, float b, float c, float d) {
  if (t < d / 2) return BounceEaseIn(t * 2, 0, c, d) * 0.5F + b;
  return BounceEaseOut(t * 2 - d, 0, c, d) * 0.5F + c * 0.5F + b;
}

float Easing::BackEaseIn(float t, float b, float c, float d) {
  t /= d;
  // Negative while `t` is small, so the value first moves away from the target.
  return c * t * t * ((kOvershoot + 1) * t - kOvershoot) + b;
}
float Easing::BackEaseOut(float t, float b, float c, float d) {
  t = t / d - 1;
  return c * (t * t * ((kOvershoot + 1) * t + kOvershoot) + 1) + b;
}
float Easing::BackEaseInOut(float t, float b, float c, float d) {
  t /= d / 2;
  if (t < 1) return c / 2 * (t * t * ((kOvershootInOut + 1) * t - kOvershootInOut)) + b;
  t -= 2;
  return c / 2 * (t * t * ((kOvershootInOut + 1) * t + kOvershootInOut) + 2) + b;
}

// Plays the out curve over the first half of the time and of the change, then the in curve from `b
// + c / 2`. Doubling `t` lets each half run through the full `d`.
#define PELLIX_OUT_IN(Name)                                           \
  float Easing::Name##EaseOutIn(float t, float b, float c, float d) { \
    return t < d / 2 ? Name##EaseOut(t * 2, b, c / 2, d)              \
                     : Name##EaseIn(t * 2 - d, b + c / 2, c / 2, d);  \
  }
PELLIX_OUT_IN(Quad)
PELLIX_OUT_IN(Cubic)
PELLIX_OUT_IN(Quart)
PELLIX_OUT_IN(Quint)
PELLIX_OUT_IN(Sine)
PELLIX_OUT_IN(Expo)
PELLIX_OUT_IN(Circ)
PELLIX_OUT_IN(Elastic)
PELLIX_OUT_IN(Bounce)
PELLIX_OUT_IN(Back)
#undef PELLIX_OUT_IN

EasingDelegate Easing::GetDelegate(EaseType type) {
#define PELLIX_IN_AND_OUT(Name) &Name##EaseIn, &Name##EaseOut, &Name##EaseInOut
  // Indexed by the value of `EaseType`, so the entries must keep the order of the enum, with in,
  // out and in-out for each family.
  static constexpr EasingDelegate kEquations[] = {
      nullptr,  // None
      &Linear,
      nullptr,  // Custom
      PELLIX_IN_AND_OUT(Quad),
      PELLIX_IN_AND_OUT(Cubic),
      PELLIX_IN_AND_OUT(Quart),
      PELLIX_IN_AND_OUT(Quint),
      PELLIX_IN_AND_OUT(Sine),
      PELLIX_IN_AND_OUT(Expo),
      PELLIX_IN_AND_OUT(Circ),
  };
#undef PELLIX_IN_AND_OUT
  // Catches a missing or surplus entry, but not two that are swapped.
  static_assert(std::size(kEquations) == EnumTable<EaseType>::GetValues().size());
  const auto index = static_cast<size_t>(type);
  // A negative value turns into a huge index, and so gives null as well. Callers must expect null
  // for None and Custom too.
  return index < std::size(kEquations) ? kEquations[index] : nullptr;
}

}  // namespace Pellix::inline Tweens
