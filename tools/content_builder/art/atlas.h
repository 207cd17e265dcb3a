#pragma once

#include <span>
#include <vector>

#include "platform/math/rect.h"
#include "platform/rendering/picture.h"

namespace Vantor {

struct PictureSize {
  int Width = 0;
  int Height = 0;
};

/// Many pictures in one, so that a canvas needs fewer draw calls.
struct Atlas {
  /// The maximum width and height of an atlas; the game reads no larger pictures.
  static constexpr int LARGEST_SIDE = 4096;

  /// Arranges pictures of these sizes, none of which may be empty.
  static Atlas Plan(std::span<const PictureSize> sizes);
  /// Draws the atlas from the pictures for which it was planned.
  Pellix::Picture Draw(std::span<const Pellix::Picture> pictures) const;

  PictureSize Whole;
  /// The pictures' rectangles, in the order of `Plan`'s sizes; empty if the pictures do not fit.
  std::vector<Pellix::Rect> Parts;
};

}  // namespace Vantor
