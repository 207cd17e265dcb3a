#pragma once

#include <string_view>
#include <vector>

#include "platform/math/vector.h"

namespace Vantor {

/// A line of text for pictures that must do without labels.
class Lettering {
 public:
  Lettering() = default;
  /// In pixels; `spacing` is added between the letters. Without a `font` it is the built-in one.
  Lettering(std::string_view text, std::string_view font, float font_size, float spacing);

  /// How much ink there is, 0 to 1. `point`: in pixels from the middle of the capitals.
  float GetInk(Pellix::Vector2 point) const;

 private:
  int width_ = 0;
  int height_ = 0;
  std::vector<float> ink_;  // Row by row from the lowest.
};

}  // namespace Vantor
