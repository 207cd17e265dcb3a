#pragma once

#include <cstdint>

#include "platform/math/vector.h"

namespace Pellix::inline Platform {

/// `t` is 0 for `a` and 1 for `b`.
constexpr Color Mix(const Color& a, const Color& b, float t) {
  return {a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t,
          a.A + (b.A - a.A) * t};
}

/// A colour with 8 bits for each channel, for pixels and vertices.
struct Color32 {
  uint8_t R = 255, G = 255, B = 255, A = 255;

  constexpr Color32() = default;
  constexpr Color32(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : R(r), G(g), B(b), A(a) {}
  /// Clamps each channel to between 0 and 1; NaN counts as 0.
  constexpr explicit Color32(const Color& color)
      : R(ToByte(color.R)), G(ToByte(color.G)), B(ToByte(color.B)), A(ToByte(color.A)) {}

  friend constexpr bool operator==(const Color32&, const Color32&) = default;

 private:
  static constexpr uint8_t ToByte(float value) {
    return value >= 1 ? 255 : value > 0 ? static_cast<uint8_t>(value * 255 + 0.5F) : 0;
  }
};

}  // namespace Pellix::inline Platform
