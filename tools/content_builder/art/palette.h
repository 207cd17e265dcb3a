#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "art/art_row.h"

namespace Vantor {

/// The colours that have names.
class Palette {
 public:
  /// Of the sheet "Colors". It replaces an earlier one of its name.
  void Add(const ArtRow& row) { colors_[row.GetUid()] = row.Get<Pellix::Color>("Value"); }

  /// By "ink", or "ink 60%" for less of its opacity.
  std::optional<Pellix::Color> Find(std::string_view text) const;

 private:
  std::map<std::string, Pellix::Color, std::less<>> colors_;
};

}  // namespace Vantor
