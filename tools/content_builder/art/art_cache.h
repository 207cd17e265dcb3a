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
  /// Describes everything that the picture depends on: equal recipes give equal pictures.
  std::string Recipe;
  /// Called on any thread.
  std::function<Pellix::Picture()> Draw;
};

/// Changes with the code that draws pictures and synthesises sounds; defined by the build.
const char* GetPainterVersion();

/// Caches expensive pictures and sounds in the user's cache folder, for all checkouts. Results of
/// other versions of the code are ignored; damaged files, and failures to write, cost only time.
class ArtCache {
 public:
  static Pellix::Bytes Get(std::string_view recipe, const std::function<Pellix::Bytes()>& make);
  /// Draws missing pictures in parallel.
  static std::vector<Pellix::Picture> GetAll(std::span<const PictureOrder> orders);
  /// Removes files that were not used for a month.
  static void DropUnused();
};

}  // namespace Vantor
