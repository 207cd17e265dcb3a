#pragma once

#include <vector>

#include "platform/rendering/color32.h"
#include "platform/system/bytes.h"

namespace Pellix::inline Platform {

/// Pixels in memory, row by row from the lowest.
struct Picture {
  int Width = 0;
  int Height = 0;
  std::vector<Color32> Pixels;

  /// Empty if the bytes are not a complete PNG file, or have more than 4096 pixels on a side. May
  /// be called from any thread.
  static Picture FromPng(ByteView bytes);
  Bytes ToPng() const;
};

}  // namespace Pellix::inline Platform
