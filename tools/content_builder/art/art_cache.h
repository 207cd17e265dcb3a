#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/rendering/picture.h"

namespace Vantor {

/// A picture that has yet to be drawn.
struct PictureOrder {
  /// All that it depends on: orders of one recipe give one picture.
  std::string Recipe;
  /// On any thread.
  std::function<Pellix::Picture()> Draw;
};

/// Changes with the code that draws and plays; the build defines it.
const char* GetPainterVersion();

/// Keeps what takes long to draw or play in the user's cache folder, for all checkouts. What was
/// made by other code is not found; a file that is damaged, or cannot be written, costs only time.
class ArtCache {
 public:
  static Pellix::Bytes Get(std::string_view recipe, const std::function<Pellix::Bytes()>& make);
  /// Those that are missing are drawn side by side.
  static std::vector<Pellix::Picture> GetAll(std::span<const PictureOrder> orders);
  /// Removes what nobody has asked for in a month.
  static void DropUnused();
};

}  // namespace Vantor
