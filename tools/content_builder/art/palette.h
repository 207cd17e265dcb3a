#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "art/art_row.h"

namespace Vantor {

/// Colours by name.
class Palette {
 public:
  /// Adds a row of the sheet "Colors". Replaces an earlier colour of the same name.
  void Add(const ArtRow& row) { colors_[row.GetUid()] = row.Get<Pellix::Color>("Value"); }

  /// `text`: the name of a colour, such as "ink", or "ink 60%" for 60% of its opacity.
  std::optional<Pellix::Color> Find(std::string_view text) const;

 private:
  std::map<std::string, Pellix::Color, std::less<>> colors_;
};

}  // namespace Vantor
