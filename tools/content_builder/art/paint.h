#pragma once

#include "platform/rendering/picture.h"

namespace Vantor {

/// Calls `get_color` with the center of each pixel: from (0, 0) at the lower left corner of the
/// picture to (1, 1).
Pellix::Picture Paint(int width, int height, const auto& get_color) {
  Pellix::Picture picture = {width, height, {}};
  for (int y = 0; y < height; y++) {
    for (int x = 0; x < width; x++) {
      picture.Pixels.emplace_back(
          get_color(Pellix::Vector2{(static_cast<float>(x) + 0.5F) / static_cast<float>(width),
                                    (static_cast<float>(y) + 0.5F) / static_cast<float>(height)}));
    }
  }
  return picture;
}

}  // namespace Vantor
