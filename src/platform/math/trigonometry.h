#pragma once

#include <cmath>

namespace Pellix::inline Platform {

// Single-precision functions that agree on every machine, as both peers of a match need. The
// C library picks its code by processor and may differ in the last bit. These compute in double
// precision, so that rounding to single precision practically always hides the difference.

inline constexpr float PI = 3.1415927F;
inline constexpr float DEGREES_PER_RADIAN = 57.29578F;
inline constexpr float RADIANS_PER_DEGREE = 0.017453292F;

inline float Sin(float radians) { return static_cast<float>(std::sin(double{radians})); }
inline float Cos(float radians) { return static_cast<float>(std::cos(double{radians})); }
inline float Acos(float x) { return static_cast<float>(std::acos(double{x})); }
inline float Atan2(float y, float x) {
  return static_cast<float>(std::atan2(double{y}, double{x}));
}
inline float Exp2(float x) { return static_cast<float>(std::exp2(double{x})); }
inline float Tanh(float x) { return static_cast<float>(std::tanh(double{x})); }

}  // namespace Pellix::inline Platform
