/*
 * Splits UTF-8 texts character by character and cuts ranges out of them by UTF-16 position, so
 * that indexes mean the same as on the backend.
 */
#include "shared_support/texts.h"

#include "platform/system/exception.h"
#include "platform/text/text.h"

namespace Portway {

using Pellix::Text;

std::vector<std::string> SharedUtils::Split(std::string_view text, char delimiter) {
  std::vector<std::string> parts = StringUtils::Split(text, {&delimiter, 1});
  // Trimming follows splitting, so a part of nothing but blanks stays in the list as an empty
  // text.
  for (std::string& part : parts) part = std::string(Text::Trim(part));
  return parts;
}

std::string SharedUtils::Substring(std::string_view text, int begin, std::optional<int> end) {
  const auto length = static_cast<int>(Text::Utf16Length(text));
  const int last = end.value_or(length);
  if (begin < 0 || begin > last || last > length) {
    throw Pellix::ArgumentException("The range lies outside the text");
  }
  return Text::Utf16Substring(text, begin, last - begin);
}

std::vector<std::string> StringUtils::Split(std::string_view text, std::string_view separators) {
  // Starting with one part means that an empty text gives one empty part, and n separators give n
  // + 1 parts.
  std::vector<std::string> parts(1);
  while (!text.empty()) {
    const char* start = text.data();
    const char32_t character = Text::TakeCharacter(text);
    // `TakeCharacter` has moved the start of `text` past the character, so these are all of its
    // bytes.
    const std::string_view bytes(start, text.data());
    if (separators.empty() ? Text::IsWhiteSpace(character) : separators.find(bytes) != text.npos) {
      parts.emplace_back();
    } else {
      parts.back() += bytes;
    }
  }
  return parts;
}

bool StringUtils::IsBlank(std::optional<std::string_view> text) {
  return !text || Text::Trim(*text).empty();
}

}  // namespace Portway
