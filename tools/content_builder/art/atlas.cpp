#include "art/atlas.h"

#include <algorithm>
#include <functional>
#include <numeric>
#include <utility>

namespace Vantor {

using Pellix::Picture;

namespace {

/// Each picture is extended by this many pixels beyond its edges, since scaling it down blends it
/// with its surroundings. At an eighth of the size, the margin is still one pixel.
constexpr int kMargin = 8;

/// A width or height with margins, rounded so that pictures begin at whole pixels at 1/8 size.
int GetNeeded(int length) { return (length + kMargin - 1) / kMargin * kMargin + 2 * kMargin; }

struct Corner {
  int X = 0;
  int Y = 0;
};

/// Arranges the pictures in rows, the tallest first, and returns the total height.
int Arrange(std::span<const PictureSize> pictures, int width, std::vector<Corner>& corners) {
  std::vector<size_t> order(pictures.size());
  std::iota(order.begin(), order.end(), 0);
  std::ranges::stable_sort(order, std::greater(), [&](size_t i) { return pictures[i].Height; });
  Corner next;
  int height = 0;
  for (const size_t i : order) {
    const int needed = GetNeeded(pictures[i].Width);
    if (next.X + needed > width) next = {0, height};
    corners[i] = {next.X + kMargin, next.Y + kMargin};
    next.X += needed;
    height = std::max(height, next.Y + GetNeeded(pictures[i].Height));
  }
  return height;
}

void DrawAt(const Picture& picture, Corner corner, Picture& whole) {
  for (int y = -kMargin; y < picture.Height + kMargin; y++) {
    for (int x = -kMargin; x < picture.Width + kMargin; x++) {
      const int from = std::clamp(y, 0, picture.Height - 1) * picture.Width +
                       std::clamp(x, 0, picture.Width - 1);
      whole.Pixels[(corner.Y + y) * whole.Width + corner.X + x] = picture.Pixels[from];
    }
  }
}

}  // namespace

Atlas Atlas::Plan(std::span<const PictureSize> sizes) {
  std::vector<Corner> corners(sizes.size());
  for (int width = 64; width <= LARGEST_SIDE; width += 64) {
    const auto fits = [&](PictureSize size) { return GetNeeded(size.Width) <= width; };
    const int height = Arrange(sizes, width, corners);
    if (height > width || !std::ranges::all_of(sizes, fits)) continue;
    Atlas atlas = {{width, height}, {}};
    for (size_t i = 0; i < sizes.size(); i++) {
      atlas.Parts.push_back({static_cast<float>(corners[i].X), static_cast<float>(corners[i].Y),
                             static_cast<float>(sizes[i].Width),
                             static_cast<float>(sizes[i].Height)});
    }
    return atlas;
  }
  return {};
}

Picture Atlas::Draw(std::span<const Picture> pictures) const {
  Picture whole = {Whole.Width, Whole.Height, {}};
  whole.Pixels.resize(size_t{1} * Whole.Width * Whole.Height, {255, 255, 255, 0});
  for (size_t i = 0; i < pictures.size(); i++) {
    DrawAt(pictures[i], {static_cast<int>(Parts[i].X), static_cast<int>(Parts[i].Y)}, whole);
  }
  return whole;
}

}  // namespace Vantor
