/*
 * Takes characters out of a text that would disturb how it is shown. The functions decode with
 * `Text::TakeCharacter` and encode again, so invalid bytes come out as U+FFFD.
 */
#include "platform/text/plain_text.h"

#include <unicode/uchar.h>

#include <algorithm>
#include <utility>

#include "platform/text/text.h"

namespace Pellix::inline Platform {

std::string MakePlain(std::string_view text) {
  constexpr std::pair<char32_t, char32_t> kHidden[] = {
      {0, 0x1F},        {0x7F, 0x9F},     {0xAD, 0xAD},     {0x61C, 0x61C},
      {0x200B, 0x200F}, {0x2028, 0x202E}, {0x2060, 0x206F}, {0xFEFF, 0xFEFF}};
  std::string plain;
  while (!text.empty()) {
    const char32_t character = Text::TakeCharacter(text);
    // Both ends of a range are included. Each hidden character becomes one blank: "a\tb" turns
    // into "a b".
    const bool is_hidden = std::ranges::any_of(kHidden, [&](const auto& range) {
      return character >= range.first && character <= range.second;
    });
    Text::AppendUtf8(plain, is_hidden ? U' ' : character);
  }
  return plain;
}

std::string MakePlainLines(std::string_view text) {
  // Splitting first spares the line feeds, which `MakePlain` would replace.
  std::string plain = MakePlain(Text::TakeUpTo(text, '\n'));
  while (!text.empty()) plain += '\n' + MakePlain(Text::TakeUpTo(text, '\n'));
  return plain;
}

std::string WithoutPiledMarks(std::string_view text) {
  constexpr int kMaxMarks = 3;
  std::string thin;
  for (int marks = 0; !text.empty();) {
    const char32_t character = Text::TakeCharacter(text);
    const int8_t kind = u_charType(static_cast<UChar32>(character));
    // Any other character, even a blank, starts the count again.
    marks = kind == U_NON_SPACING_MARK || kind == U_ENCLOSING_MARK ? marks + 1 : 0;
    if (marks <= kMaxMarks) Text::AppendUtf8(thin, character);
  }
  return thin;
}

}  // namespace Pellix::inline Platform
