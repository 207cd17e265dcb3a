/*
 * Looks up a colour by name and scales its opacity by an optional percentage.
 */
#include "art/palette.h"

#include "platform/math/numbers.h"

namespace Vantor {

std::optional<Pellix::Color> Palette::Find(std::string_view text) const {
  // In "ink 60%" the blank is at 3, and the 7 - 3 - 2 = 2 characters after it are the number.
  // Without a blank, the whole text is the name.
  const size_t blank = std::min(text.find(' '), text.size());
  const auto found = colors_.find(text.substr(0, blank));
  if (found == colors_.end()) return std::nullopt;
  Pellix::Color color = found->second;
  if (blank == text.size()) return color;
  float per_cent = 0;
  if (!text.ends_with('%') ||
      Pellix::Numbers::ParseFloat(text.substr(blank + 1, text.size() - blank - 2), per_cent) !=
          Pellix::Numbers::ParseResult::Ok) {
    return std::nullopt;
  }
  color.A *= per_cent / 100;
  return color;
}

}  // namespace Vantor
