/*
 * Draws a grey picture of staggered stones from a table row. DrawPattern limits the row's values
 * and has Paint ask GetBrightness for each pixel, which finds the stone under the point, darkens
 * it by chance and by stains, and blends towards the joint near its edge.
 */
#include "art/pattern.h"

#include <algorithm>
#include <cmath>

#include "art/noise.h"
#include "art/paint.h"

namespace Vantor {

namespace {

using Pellix::Vector2;

/// Rows of stones. Lengths are relative to the height of a row.
struct Pattern {
  int32_t Columns;
  int32_t Rows;
  float Shift;  // Moves every other row, as a share of a stone's width.
  float Joint;
  float Rounding;
  float Variation;  // How much darker some stones are than others, 0 to 1.
  float Stains;     // How much darker stains are, 0 to 1.

  /// `point`: from (0, 0) to (1, 1).
  float GetBrightness(Vector2 point) const {
    const float y = point.Y * static_cast<float>(Rows);
    const auto row = static_cast<int32_t>(y);
    // A shift of at least 0 keeps x from being negative, so that the cast below rounds down.
    const float x = point.X * static_cast<float>(Columns) + Shift * static_cast<float>(row % 2);
    const auto column = static_cast<int32_t>(x);
    // In a shifted row, the stone cut off at the right edge goes on at the left. The remainder
    // gives both parts the same shade: with 4 columns, column 4 counts as 0.
    const float stone = 1 - Variation * GetChance(column % Columns, row);
    // The picture spans 8 units of noise, exactly one period, so stains meet at the edges.
    const float stain = 1 - Stains * GetNoise(point * 8, 8, 3);
    // Without a joint, the SoftStep below would divide by zero.
    if (Joint <= 0) return stone * stain;

    constexpr float kJointBrightness = 0.55F;
    // A stone's width in row heights: 8 rows and 4 columns make it 2.
    const float width = static_cast<float>(Rows) / static_cast<float>(Columns);
    const Vector2 from_center = {std::abs(x - std::floor(x) - 0.5F) * width,
                                 std::abs(y - std::floor(y) - 0.5F)};
    const Vector2 corner = from_center - Vector2{width / 2 - Rounding, 0.5F - Rounding};
    // The distance to the rounded outline, positive inside. At the center of a stone of width 1
    // with a rounding of 0.1, both parts of `corner` are -0.4, and the depth is 0.1 - 0 + 0.4 =
    // 0.5.
    const float depth = Rounding -
                        Length(Vector2{std::max(corner.X, 0.0F), std::max(corner.Y, 0.0F)}) -
                        std::min(std::max(corner.X, corner.Y), 0.0F);
    return std::lerp(kJointBrightness, stone, SoftStep(0, Joint, depth)) * stain;
  }
};

}  // namespace

Pellix::Picture DrawPattern(const ArtRow& row) {
  const int size = std::clamp(row.Get<int32_t>("Pixels", 128), 1, 1024);
  // At least 1, as the counts serve as divisors, and at most one stone per pixel.
  const Pattern pattern = {.Columns = std::clamp(row.Get<int32_t>("Columns"), 1, size),
                           .Rows = std::clamp(row.Get<int32_t>("Rows"), 1, size),
                           .Shift = std::clamp(row.Get<float>("Shift"), 0.0F, 1.0F),
                           .Joint = row.Get<float>("Joint"),
                           .Rounding = row.Get<float>("Rounding"),
                           .Variation = row.Get<float>("Variation"),
                           .Stains = row.Get<float>("Stains")};
  return Paint(size, size, [&](Vector2 point) {
    const float grey = pattern.GetBrightness(point);
    return Pellix::Color{grey, grey, grey};
  });
}

}  // namespace Vantor
