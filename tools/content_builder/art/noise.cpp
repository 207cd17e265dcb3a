/*
 * Makes repeatable noise from a hash of grid cells. GetHills blends the values at a cell's four
 * corners, and GetNoise sums finer and fainter copies of it. No state is kept, so equal arguments
 * give equal results.
 */
#include "art/noise.h"

#include <algorithm>
#include <cmath>

namespace Vantor {

float GetChance(int32_t x, int32_t y) {
  // Without the + 1, cell (0, 0) would stay 0 through the steps below.
  uint32_t bits =
      static_cast<uint32_t>(x) * 0x9E37'79B1 + static_cast<uint32_t>(y) * 0x85EB'CA77 + 1;
  bits = (bits ^ bits >> 15) * 0x2C1B'3C6D;
  bits = (bits ^ bits >> 12) * 0x297A'2D39;
  // A float holds 24 bits exactly, so the result stays below 1.
  return static_cast<float>(bits >> 8) / (1 << 24);
}

float SoftStep(float from, float to, float value) {
  // `from` and `to` must differ, or this divides by zero.
  const float t = std::clamp((value - from) / (to - from), 0.0F, 1.0F);
  return t * t * (3 - 2 * t);
}

static float GetHills(Pellix::Vector2 point, int32_t period) {
  const Pellix::Vector2 cell = {std::floor(point.X), std::floor(point.Y)};
  const auto get_corner = [&](int right, int up) {
    // Also wraps negative indices: with a period of 8, -1 becomes 7.
    const auto wrap = [&](int32_t index) { return (index % period + period) % period; };
    return GetChance(wrap(static_cast<int32_t>(cell.X) + right),
                     wrap(static_cast<int32_t>(cell.Y) + up));
  };
  const float x = SoftStep(0, 1, point.X - cell.X);
  return std::lerp(std::lerp(get_corner(0, 0), get_corner(1, 0), x),
                   std::lerp(get_corner(0, 1), get_corner(1, 1), x),
                   SoftStep(0, 1, point.Y - cell.Y));
}

float GetNoise(Pellix::Vector2 point, int32_t period, int detail) {
  float sum = 0;
  float weights = 0;
  // The period grows with the scale, so that every layer repeats at the same place. A detail of 3
  // adds scales 1, 2, 4 and 8, with weights that sum to 1.875.
  for (int32_t scale = 1; scale <= 1 << detail; scale *= 2) {
    const float weight = 1 / static_cast<float>(scale);
    sum += weight * GetHills(point * static_cast<float>(scale), period * scale);
    weights += weight;
  }
  return sum / weights;
}

}  // namespace Vantor
