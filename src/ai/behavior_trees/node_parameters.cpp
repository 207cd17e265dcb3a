/*
 * Turns the texts of a tree's file into typed values and compares the type names written there
 * with those that nodes expect. `Parse` picks a `TryParse` overload by type, and a false result
 * ends in `Refuse`, which throws, so a caller gets either a valid value or an exception.
 */
#include "ai/behavior_trees/node_parameters.h"

#include <cmath>

#include "core/utils/string_utils.h"
#include "platform/scenes/type.h"
#include "platform/text/format.h"
#include "platform/text/text.h"

namespace Pellix {

// Without a separator `find_last_of` gives `npos`, and adding 1 wraps to 0, so the whole name
// stays. "System.Int32" becomes "Int32".
static std::string_view GetLastComponent(std::string_view name) {
  return name.substr(name.find_last_of(".+") + 1);
}

bool NodeParameters::IsNameOf(std::string_view written, std::string_view type_name) {
  // The names that tools in other languages use for these types.
  static constexpr std::pair<std::string_view, std::string_view> kAliases[] = {
      {"Int32", "int"},    {"UInt32", "uint"},   {"Single", "float"},
      {"Boolean", "bool"}, {"String", "string"}, {"String[]", "string[]"},
  };
  const std::string_view name = GetLastComponent(written);
  // The aliases work in one direction: "Single" in a file matches "float", but `type_name` must be
  // the short form.
  return name == GetLastComponent(type_name) ||
         std::ranges::count(kAliases, std::pair(name, type_name)) > 0;
}

std::string NodeParameters::Show(const Texts& texts) {
  return StringUtils::ListToString(texts, ",");
}

std::string NodeParameters::GetEnumName(const std::type_info& type) { return FullNameOf(type); }

void NodeParameters::Refuse(std::string_view text, std::string_view type_name) {
  throw ArgumentException(Format("\"{0}\" is no {1}", text, GetLastComponent(type_name)));
}

bool NodeParameters::TryParse(std::string_view text, int32_t& value) {
  return Numbers::ParseInt32(text, value) == Numbers::ParseResult::Ok;
}

bool NodeParameters::TryParse(std::string_view text, uint32_t& value) {
  return Numbers::ParseUInt32(text, value) == Numbers::ParseResult::Ok;
}

bool NodeParameters::TryParse(std::string_view text, float& value) {
  return Numbers::ParseFloat(text, value) == Numbers::ParseResult::Ok && std::isfinite(value);
}

bool NodeParameters::TryParse(std::string_view text, bool& value) {
  value = Text::EqualsIgnoreCase(text, "true");
  return value || Text::EqualsIgnoreCase(text, "false");
}

bool NodeParameters::TryParse(std::string_view text, std::string& value) {
  value = text;
  return true;
}

bool NodeParameters::TryParse(std::string_view text, Texts& value) {
  // Strips the brackets at both ends: for "[a,b]" `first` is 1 and the length 3 + 1 - 1 = 3, which
  // leaves "a,b". For "[]" nothing remains, and the list stays empty as `Parse` made it.
  const size_t first = text.find_first_not_of("[]");
  if (first == text.npos) return true;
  value =
      StringUtils::StringToList(text.substr(first, text.find_last_not_of("[]") + 1 - first), ",");
  return true;
}

}  // namespace Pellix
