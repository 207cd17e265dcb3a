#pragma once

#include <span>
#include <vector>

#include "platform/math/rect.h"
#include "platform/rendering/picture.h"

namespace Vantor {

/// Many pictures in one, so that a canvas draws them all by one call.
struct Atlas {
  /// Of the whole; the game reads no larger pictures.
  static constexpr int LARGEST_SIDE = 4096;

  /// Empty if the pictures do not fit.
  Pellix::Picture Whole;
  /// Where each picture lies, in their order.
  std::vector<Pellix::Rect> Parts;

  /// None of the pictures may be empty.
  static Atlas Pack(std::span<const Pellix::Picture> pictures);
};

}  // namespace Vantor
