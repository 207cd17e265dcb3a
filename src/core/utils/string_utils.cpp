/*
 * Turns texts into enum members, booleans, identifiers and lists, and object names into names for
 * code. The enum search tries the member names one after the other with a matcher that reports a
 * foreign character apart from a mere mismatch. Naming an element cuts a prefix from the object's
 * name, describes a mismatch with the object's path and passes the rest to the identifier maker.
 * The functions for nested lists apply the flat ones twice.
 */
#include "core/utils/string_utils.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "core/logging/debug.h"
#include "platform/scenes/scene_object.h"
#include "platform/text/text.h"

namespace Pellix::inline Utils {

namespace {

// `IllegalCharacter` is apart from `No` because it ends the whole search, while `No` lets the next
// name be tried.
enum class Match { Yes, No, IllegalCharacter };

/// Whether `text` begins with `member`; `illegal` receives a character that no name can contain.
Match MatchMember(std::string_view text, std::string_view member, std::string_view& illegal) {
  // Each turn compares one character of `text` with one byte of `member`, or skips underscores. So
  // `member` must be ASCII and not empty, and "__rel" is compared from its "r" on.
  while (true) {
    if (text.starts_with('_')) text.remove_prefix(1);
    if (text.empty()) return Match::No;
    std::string_view rest = text;
    const char32_t character = Text::TakeCharacter(rest);
    if (character != '_') {
      if (!Text::IsLetter(character) && !Text::IsDigit(character)) {
        // `rest` begins behind the character, so the difference in size is its length in UTF-8,
        // and the error can show it whole.
        illegal = text.substr(0, text.size() - rest.size());
        return Match::IllegalCharacter;
      }
      if (Text::ToLower(character) != Text::ToLower(static_cast<uint8_t>(member[0]))) {
        return Match::No;
      }
      member.remove_prefix(1);
      if (member.empty()) return Match::Yes;
    }
    text = rest;
  }
}

}  // namespace

StringSet::StringSet(std::span<const std::string> items) {
  for (const std::string& item : items) Add(item);
}

bool StringSet::Add(std::string_view item) {
  if (Contains(item)) return false;
  items_.emplace_back(item);
  return true;
}

std::string StringSet::Remove(std::string_view item) {
  const auto place = std::ranges::find(items_, item);
  if (place == items_.end()) return "";
  std::string removed = std::move(*place);
  items_.erase(place);
  return removed;
}

bool StringSet::Contains(std::string_view item) const {
  return std::ranges::find(items_, item) != items_.end();
}

int StringUtils::FindEnumName(std::string_view name, std::span<const std::string_view> names,
                              const std::type_info& type) {
  int best = -1;
  size_t best_length = 0;
  for (size_t i = 0; i < names.size(); i++) {
    // A name that isn't longer than the best one can't win, so it is skipped. With equal lengths
    // the earlier name stays.
    if (best >= 0 && names[i].size() <= best_length) continue;
    std::string_view illegal;
    const Match match = MatchMember(name, names[i], illegal);
    if (match == Match::IllegalCharacter) {
      // This drops a match found before: for "Relative-Percent", the member "Relative" matches,
      // but "RelativePercent" then meets the "-".
      Debug::LogErrorFormat("Enum value '{0}' contains illegal character '{1}'", name, illegal);
      return -1;
    }
    if (match == Match::Yes) {
      best = static_cast<int>(i);
      best_length = names[i].size();
    }
  }
  if (best < 0) Debug::LogErrorFormat("Enum value '{0}' not found in {1}", name, FullNameOf(type));
  return best;
}

bool StringUtils::ParseBool(std::string_view text) {
  const auto is = [&](std::string_view word) { return Text::EqualsIgnoreCase(text, word); };
  return is("1") || is("true") || is("on") || is("t");
}

std::string StringUtils::PascalCase(std::string_view text) {
  std::string name;
  bool follows_letter = false;
  while (!text.empty()) {
    const char32_t character = Text::TakeCharacter(text);
    if (Text::IsLetter(character)) {
      Text::AppendUtf8(name, follows_letter ? character : Text::ToUpper(character));
      follows_letter = true;
      continue;
    }
    follows_letter = false;
    if (!Text::IsNumber(character)) continue;
    // An identifier can't begin with a digit. Skipped characters leave `name` empty, so "_3d"
    // gives "X3D".
    if (name.empty()) name = "X";
    Text::AppendUtf8(name, character);
  }
  return name;
}

bool StringUtils::RemovePrefix(std::string& name, std::string_view prefix) {
  if (!name.starts_with(prefix)) return false;
  name.erase(0, prefix.size());
  return true;
}

std::string StringUtils::BuildSceneObjectPath(const SceneObject& object) {
  const Ref<SceneObject> parent = object.GetParent();
  return (parent ? BuildSceneObjectPath(*parent) + "/" : "") + object.GetName();
}

StringUtils::ElementName StringUtils::SceneObjectNameToElementName(
    const SceneObject& object, std::string_view expected_prefix, std::string_view generic_prefix,
    std::span<const std::string> known_prefixes, bool ignore_errors) {
  ElementName element;
  std::string name = object.GetName();
  const bool has_known_prefix = std::ranges::any_of(
      known_prefixes, [&](const std::string& prefix) { return name.starts_with(prefix); });
  const bool is_as_expected = RemovePrefix(name, expected_prefix) ||
                              (expected_prefix == generic_prefix && !has_known_prefix);
  if (!is_as_expected || name.empty()) {
    if (!ignore_errors) {
      element.Error = Format("SceneObject '{0}' was expected to start with {1}",
                             BuildSceneObjectPath(object), expected_prefix);
    }
    // `RemovePrefix` may have cut `name` down to nothing, so start again from the full name.
    // "lbl_score" with "obj_" expected loses "lbl_" here and still becomes "Score", beside the
    // error.
    name = object.GetName();
    for (const std::string& prefix : known_prefixes) {
      if (RemovePrefix(name, prefix)) break;
    }
  }
  element.VariableName = PascalCase(name);
  return element;
}

std::string StringUtils::ListToString(std::span<const std::string> list,
                                      std::string_view separator) {
  std::string text;
  for (size_t i = 0; i < list.size(); i++) {
    if (i > 0) text += separator;
    text += list[i];
  }
  return text;
}

// `separator` must not be empty: it would be found at 0 each time, and the loop would not end.
StringUtils::List StringUtils::StringToList(std::string_view text, std::string_view separator) {
  List list;
  for (size_t end = text.find(separator); end != std::string_view::npos;
       end = text.find(separator)) {
    list.emplace_back(text.substr(0, end));
    text.remove_prefix(end + separator.size());
  }
  list.emplace_back(text);
  return list;
}

std::string StringUtils::ListOfListToString(std::span<const List> lists, std::string_view major,
                                            std::string_view minor) {
  List joined;
  for (const List& list : lists) joined.push_back(ListToString(list, minor));
  return ListToString(joined, major);
}

std::vector<StringUtils::List> StringUtils::StringToListOfList(std::string_view text,
                                                               std::string_view major,
                                                               std::string_view minor) {
  std::vector<List> lists;
  for (const std::string& piece : StringToList(text, major)) {
    lists.push_back(StringToList(piece, minor));
  }
  return lists;
}

/// How many bytes must be inserted, removed or replaced to turn `from` into `to`.
static size_t CountEdits(std::string_view from, std::string_view to) {
  // How many edits turn the part of `from` that was read so far into each prefix of `to`.
  std::vector<size_t> edits(to.size() + 1);
  std::iota(edits.begin(), edits.end(), 0);
  for (const char letter : from) {
    // `before_both` is the count from before this letter and before `to[i - 1]`, which a
    // replacement builds on. `edits[0]` grows by one, since reaching an empty text means removing
    // each letter read.
    size_t before_both = edits[0]++;
    for (size_t i = 1; i <= to.size(); i++) {
      const size_t replaced = before_both + (letter == to[i - 1] ? 0 : 1);
      // The three choices are to replace, to remove `letter`, or to insert `to[i - 1]`. For "ab"
      // and "b", `edits` goes from 0, 1 to 1, 1 and then 2, 1, so one edit is enough.
      before_both = std::exchange(edits[i], std::min({replaced, edits[i] + 1, edits[i - 1] + 1}));
    }
  }
  return edits.back();
}

std::string_view StringUtils::FindNearest(std::string_view text,
                                          std::span<const std::string_view> candidates) {
  const std::string lower = Text::ToLower(text);
  const auto nearest = std::ranges::min_element(candidates, {}, [&](std::string_view candidate) {
    return CountEdits(lower, Text::ToLower(candidate));
  });
  // The result views a candidate's characters, so it is valid as long as those are.
  return nearest == candidates.end() ? std::string_view() : *nearest;
}

bool StringUtils::IsBase64String(std::string_view text) {
  text = Text::Trim(text);
  if (text.size() % 4 != 0) return false;
  // At most three are cut, so "====" keeps one, which the check below refuses, while "A==="
  // passes.
  for (int i = 0; i < 3 && text.ends_with('='); i++) text.remove_suffix(1);
  return std::ranges::all_of(
      text, [](unsigned char c) { return (c < 0x80 && std::isalnum(c)) || c == '+' || c == '/'; });
}

}  // namespace Pellix::inline Utils
