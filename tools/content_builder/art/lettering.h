#pragma once

#include <string_view>

#include "platform/math/vector.h"
#include "platform/system/bytes.h"

namespace Vantor {

/// A line of text that is painted into a picture, not shown by a label.
class Lettering {
 public:
  /// Sizes are in pixels; `spacing` is added between letters. An empty `font` stands for the
  /// default font.
  Lettering(std::string_view text, std::string_view font, float font_size, float spacing);

  /// How much of a pixel is covered by letters, 0 to 1. `point`: the distance in pixels from the
  /// middle of the text, at half the height of its capitals.
  float GetInk(Pellix::Vector2 point) const;

  /// The checksum of the painted text. It changes if the font changes or is missing.
  uint32_t GetChecksum() const { return checksum_; }

 private:
  uint32_t checksum_ = 0;
  int width_ = 0;
  int height_ = 0;
  Pellix::Bytes ink_;  // The coverage of each pixel, from the lowest row on.
};

}  // namespace Vantor
