#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace Pellix::inline Platform {

/// Unicode text. Strings are UTF-8; invalid sequences in them read as U+FFFD.
class Text {
 public:
  static std::u16string ToUtf16(std::string_view text);
  static std::string ToUtf8(std::u16string_view text);
  static void AppendUtf8(std::string& text, char32_t character);
  /// Takes the first character off `rest`, which must not be empty.
  static char32_t TakeCharacter(std::string_view& rest);
  /// Removes the text up to the separator or the end, and returns it without the separator.
  static std::string_view TakeUpTo(std::string_view& rest, char separator);
  /// Whether the text is valid UTF-8.
  static bool IsSound(std::string_view text);
  /// Replaces each invalid sequence by U+FFFD.
  static std::string Repair(std::string_view text);

  // Files and peers count 16-bit units: a character outside the basic plane is two.
  static size_t Utf16Length(std::string_view text);
  /// `start` and `length` count 16-bit units, and are limited to the text.
  static std::string Utf16Substring(std::string_view text, size_t start, size_t length);

  static bool IsLetter(char32_t character);
  /// Decimal digits of all scripts.
  static bool IsDigit(char32_t character);
  /// Digits, and numbers such as Ⅷ and ½.
  static bool IsNumber(char32_t character);
  static bool IsWhiteSpace(char32_t character);

  // Map each character to exactly one, by the same rules for all languages.
  static char32_t ToLower(char32_t character);
  static char32_t ToUpper(char32_t character);
  static std::string ToLower(std::string_view text);
  static std::string ToUpper(std::string_view text);

  /// Removes the white space at both ends.
  static std::string_view Trim(std::string_view text);

  /// For URLs and forms: writes each byte as "%" and two hexadecimal digits, except for ASCII
  /// letters, digits and `signs`.
  static std::string EscapeAllBut(std::string_view signs, std::string_view text);

  /// Below 0 if `a` comes first, 0 if they are equal. The order is the same on every machine: signs
  /// before digits before letters, letters without regard to case, and lower case first between
  /// texts that are otherwise equal.
  static int Compare(std::string_view a, std::string_view b);
  static bool EqualsIgnoreCase(std::string_view a, std::string_view b);
};

}  // namespace Pellix::inline Platform
