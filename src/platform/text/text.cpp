/*
 * Decodes, encodes, compares and transforms UTF-8 text. `TakeCharacter` reads one character off
 * the front of a view and `AppendUtf8` writes one to the end of a string; most other functions are
 * loops around these two. Invalid input becomes U+FFFD instead of an error. Classes of characters
 * and case mappings beyond ASCII come from ICU. The functions share no state, so they can be
 * called in any order.
 */
#include "platform/text/text.h"

#include <unicode/uchar.h>

#include <algorithm>
#include <cstring>

namespace Pellix::inline Platform {

namespace {

constexpr char32_t kReplacement = 0xFFFD;

bool IsSurrogate(char32_t c) { return c >= 0xD800 && c <= 0xDFFF; }

/// 0 for signs, 1 for digits, 2 for letters.
int SortClass(char32_t c) {
  if (Text::IsNumber(c)) return 1;
  return Text::IsLetter(c) ? 2 : 0;
}

// The leading ASCII part is mapped byte by byte, and the rest is decoded. `map` must turn ASCII
// into ASCII, since the first loop stores its result in a single byte.
std::string MapCharacters(std::string_view text, char32_t (*map)(char32_t)) {
  std::string mapped;
  mapped.reserve(text.size());
  // Most texts are ASCII, which needs no decoding.
  while (!text.empty() && static_cast<uint8_t>(text[0]) < 0x80) {
    mapped += static_cast<char>(map(static_cast<uint8_t>(text[0])));
    text.remove_prefix(1);
  }
  while (!text.empty()) Text::AppendUtf8(mapped, map(Text::TakeCharacter(text)));
  return mapped;
}

}  // namespace

char32_t Text::TakeCharacter(std::string_view& rest) {
  const auto byte = [&](size_t i) { return static_cast<uint8_t>(rest[i]); };
  const uint8_t first = byte(0);
  if (first < 0x80) {
    rest.remove_prefix(1);
    return first;
  }
  // The lead byte tells the length. Stray continuation bytes also land on 2 here, but `sound` is
  // false for them, so just one byte is taken.
  const size_t length = first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
  // Keeps the payload of the lead byte: 5 bits for a length of 2, 4 bits for 3, and 3 bits for 4.
  char32_t character = first & (0x7F >> length);
  size_t taken = 1;
  // 0xC0 and 0xC1 could only start overlong forms of ASCII, and leads above 0xF4 only values
  // beyond U+10FFFF.
  bool sound = first >= 0xC2 && first <= 0xF4;
  while (sound && taken < length) {
    // The byte that doesn't fit is not taken, so it is read again as the start of the next
    // character, and a valid character after a broken one survives.
    if (taken == rest.size() || (byte(taken) & 0xC0) != 0x80) break;
    character = character << 6 | (byte(taken) & 0x3F);
    // The second byte reveals overlong forms, surrogates and values above U+10FFFF.
    if (taken == 1) {
      // `low` and `high` bound the values that the remaining bytes can still give. For ED A0 they
      // are 0xD800 and 0xD83F, all surrogates, so only the lead is dropped.
      const char32_t low = character << (6 * (length - 2));
      const char32_t high = low + (char32_t{1} << (6 * (length - 2))) - 1;
      if ((length == 3 && high < 0x800) || (length == 4 && high < 0x10000) || IsSurrogate(low) ||
          low > 0x10FFFF) {
        break;
      }
    }
    taken++;
  }
  sound = sound && taken == length;
  rest.remove_prefix(taken);
  return sound ? character : kReplacement;
}

std::string_view Text::TakeUpTo(std::string_view& rest, char separator) {
  // Without a separator, `find` returns `npos` and the piece is the whole rest. The `min` below
  // then keeps the removal from running past the end.
  const std::string_view piece = rest.substr(0, rest.find(separator));
  rest.remove_prefix(std::min(piece.size() + 1, rest.size()));
  return piece;
}

bool Text::IsSound(std::string_view text) {
  while (!text.empty()) {
    uint64_t next_eight = 0;
    while (text.size() >= 8) {
      std::memcpy(&next_eight, text.data(), 8);
      // Tests the top bit of eight bytes at once; it is clear in ASCII. The order of bytes in the
      // machine doesn't matter.
      if (next_eight & 0x8080808080808080) break;
      text.remove_prefix(8);
    }
    if (text.empty()) return true;
    // A U+FFFD that is really in the text decodes to the same value as an error, so it has to be
    // recognized before `TakeCharacter` removes it.
    const bool is_replacement = text.starts_with("\uFFFD");
    if (TakeCharacter(text) == kReplacement && !is_replacement) return false;
  }
  return true;
}

std::string Text::Repair(std::string_view text) {
  // Decoding and encoding again is the whole repair, so the map changes nothing.
  return MapCharacters(text, [](char32_t c) { return c; });
}

void Text::AppendUtf8(std::string& text, char32_t c) {
  // Keeps the output valid UTF-8 whatever the caller passes, such as a lone surrogate from
  // `ToUtf8`.
  if (IsSurrogate(c) || c > 0x10FFFF) c = kReplacement;
  if (c < 0x80) {
    text += static_cast<char>(c);
    return;
  }
  const int tail_bytes = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
  constexpr uint8_t kLeads[] = {0, 0xC0, 0xE0, 0xF0};
  // U+20AC has 2 tail bytes: the lead is 0xE0 | 2 = E2, and the loop adds 82 and AC.
  text += static_cast<char>(kLeads[tail_bytes] | c >> (6 * tail_bytes));
  for (int i = tail_bytes - 1; i >= 0; i--) {
    text += static_cast<char>(0x80 | (c >> (6 * i) & 0x3F));
  }
}

std::u16string Text::ToUtf16(std::string_view text) {
  std::u16string units;
  units.reserve(text.size());
  while (!text.empty()) {
    const char32_t c = TakeCharacter(text);
    if (c < 0x10000) {
      units += static_cast<char16_t>(c);
    } else {
      // 0xD7C0 is 0xD800 less 0x40, which takes off the 0x10000 that a pair doesn't store: U+1F600
      // gives D83D DE00.
      units += static_cast<char16_t>(0xD7C0 + (c >> 10));
      units += static_cast<char16_t>(0xDC00 + (c & 0x3FF));
    }
  }
  return units;
}

std::string Text::ToUtf8(std::u16string_view text) {
  std::string bytes;
  bytes.reserve(text.size());
  for (size_t i = 0; i < text.size(); i++) {
    char32_t c = text[i];
    const bool is_pair = c >= 0xD800 && c < 0xDC00 && i + 1 < text.size() &&
                         text[i + 1] >= 0xDC00 && text[i + 1] <= 0xDFFF;
    // Undoes the arithmetic of `ToUtf16`, and `++i` skips the second half of the pair.
    if (is_pair) c = ((c - 0xD7C0) << 10) + (text[++i] - 0xDC00);
    AppendUtf8(bytes, c);
  }
  return bytes;
}

size_t Text::Utf16Length(std::string_view text) {
  size_t length = 0;
  while (!text.empty()) length += TakeCharacter(text) < 0x10000 ? 1 : 2;
  return length;
}

std::string Text::Utf16Substring(std::string_view text, size_t start, size_t length) {
  const std::u16string units = ToUtf16(text);
  if (start >= units.size()) return "";
  // A cut through the middle of a pair leaves half of it, which `ToUtf8` turns into U+FFFD.
  return ToUtf8(std::u16string_view(units).substr(start, length));
}

bool Text::IsLetter(char32_t c) { return u_isalpha(static_cast<UChar32>(c)); }
bool Text::IsDigit(char32_t c) { return u_isdigit(static_cast<UChar32>(c)); }
bool Text::IsNumber(char32_t c) {
  return (U_GET_GC_MASK(static_cast<UChar32>(c)) & U_GC_N_MASK) != 0;
}
bool Text::IsWhiteSpace(char32_t c) { return u_isUWhiteSpace(static_cast<UChar32>(c)); }

char32_t Text::ToLower(char32_t c) {
  if (c < 0x80) return c >= 'A' && c <= 'Z' ? c + 32 : c;
  return static_cast<char32_t>(u_tolower(static_cast<UChar32>(c)));
}
char32_t Text::ToUpper(char32_t c) {
  if (c < 0x80) return c >= 'a' && c <= 'z' ? c - 32 : c;
  return static_cast<char32_t>(u_toupper(static_cast<UChar32>(c)));
}
std::string Text::ToLower(std::string_view text) {
  return MapCharacters(text, [](char32_t c) { return ToLower(c); });
}
std::string Text::ToUpper(std::string_view text) {
  return MapCharacters(text, [](char32_t c) { return ToUpper(c); });
}

std::string_view Text::Trim(std::string_view text) {
  std::string_view rest = text;
  while (!rest.empty() && IsWhiteSpace(TakeCharacter(rest))) text = rest;
  // The end of the last character that is not blank.
  size_t end = 0;
  // UTF-8 is decoded here only from the front, so the end is found by reading everything once
  // more. If all is blank, `end` stays 0.
  rest = text;
  while (!rest.empty()) {
    if (!IsWhiteSpace(TakeCharacter(rest))) end = text.size() - rest.size();
  }
  return text.substr(0, end);
}

std::string Text::EscapeAllBut(std::string_view signs, std::string_view text) {
  constexpr std::string_view kDigits = "0123456789ABCDEF";
  std::string escaped;
  escaped.reserve(text.size() * 2);
  // Works on bytes, not characters: "é" becomes "%C3%A9".
  for (const char c : text) {
    if ((c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
        signs.find(c) != std::string_view::npos) {
      escaped += c;
    } else {
      // `char` may be signed, and a negative value would be a wrong index.
      const auto byte = static_cast<uint8_t>(c);
      escaped += {'%', kDigits[byte >> 4], kDigits[byte & 15]};
    }
  }
  return escaped;
}

int Text::Compare(std::string_view a, std::string_view b) {
  // Holds the first difference in case alone, which counts only if nothing else decides.
  int by_case = 0;
  while (!a.empty() && !b.empty()) {
    const char32_t x = TakeCharacter(a);
    const char32_t y = TakeCharacter(b);
    if (x == y) continue;
    const char32_t x_lower = ToLower(x);
    const char32_t y_lower = ToLower(y);
    if (x_lower != y_lower) {
      const int by_class = SortClass(x) - SortClass(y);
      if (by_class != 0) return by_class;
      return x_lower < y_lower ? -1 : 1;
    }
    if (by_case == 0) by_case = x == x_lower ? -1 : 1;
  }
  // Length decides before case, so "A" comes before "ab" although "a" comes before "A".
  if (a.empty() != b.empty()) return a.empty() ? -1 : 1;
  return by_case;
}

bool Text::EqualsIgnoreCase(std::string_view a, std::string_view b) {
  while (!a.empty() && !b.empty()) {
    if (ToLower(TakeCharacter(a)) != ToLower(TakeCharacter(b))) return false;
  }
  return a.empty() && b.empty();
}

}  // namespace Pellix::inline Platform
