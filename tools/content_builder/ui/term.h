#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Vantor {

/// An item of a cell in a layout, such as "name", "name(one, two)" or "name(one) rest".
struct Term {
  /// Reads the items between the commas of a text.
  static std::vector<Term> ReadAll(std::string_view text);

  /// Empty if there is no such argument.
  std::string GetArgument(size_t index) const {
    return index < Arguments.size() ? Arguments[index] : "";
  }

  std::string Name;
  std::vector<std::string> Arguments = {};
  std::string Rest = {};
};

/// The pieces of a text between separators that stand outside of parentheses and quotes, without
/// the blanks around them. None for an empty text.
std::vector<std::string> SplitOutside(std::string_view text, std::string_view separator);
std::vector<std::string> SplitWords(std::string_view text);

}  // namespace Vantor
