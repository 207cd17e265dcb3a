/*
 * Builds text from a format string and its arguments. `FormatArguments` walks the string once from
 * left to right, cutting each parsed piece off the front of a view, and hands the form after the
 * colon to `FormatArgument::ToText`. That method picks hexadecimal, decimal or plain output by the
 * type the argument holds. A malformed placeholder or form ends in `FailOn`, which throws, so no
 * partial text is returned.
 */
#include "platform/text/format.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "platform/math/numbers.h"
#include "platform/text/decimal.h"
#include "platform/text/text.h"

namespace Pellix::inline Platform {

namespace {

[[noreturn]] void FailOn(std::string_view format, std::string_view why) {
  throw FormatError("Bad format \"" + std::string(format) + "\": " + std::string(why));
}

// Cuts the number off `rest` and leaves what follows it to the caller. A minus is accepted,
// because widths may be negative, so callers that need an index or a count check the sign
// themselves. Digits that overflow an `int` set `error`.
int ReadNumber(std::string_view& rest, std::string_view format) {
  int number = 0;
  const auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), number);
  if (error != std::errc() || std::abs(number) > 1000) FailOn(format, "a number is expected");
  rest.remove_prefix(end - rest.data());
  return number;
}

/// How many digits a form such as "F2" asks for; `usual` if it has no number.
int ReadDigits(std::string_view form, int usual) {
  std::string_view rest = form.substr(1);
  if (rest.empty()) return usual;
  const int digits = ReadNumber(rest, form);
  if (digits < 0) FailOn(form, "there are no fewer digits than none");
  return digits;
}

std::string ToHex(uint64_t bits, std::string_view form) {
  // 64 bits are at most 16 hexadecimal digits, so the conversion always fits.
  char buffer[16];
  std::string text(buffer, std::to_chars(buffer, buffer + sizeof buffer, bits, 16).ptr);
  if (form[0] == 'X') text = Text::ToUpper(text);
  const size_t digits = ReadDigits(form, 0);
  // Only pads, never cuts: 0xBEEF with "X8" becomes "0000BEEF", and with "X2" stays "BEEF".
  if (text.size() < digits) text.insert(0, digits - text.size(), '0');
  return text;
}

std::string FormatDecimal(Decimal number, std::string_view form) {
  const char kind = static_cast<char>(std::tolower(form[0]));
  if (kind == 'n' || kind == 'f') {
    const int decimals = ReadDigits(form, 2);
    number.Round(decimals);
    return number.ToText({.MinInteger = 1, .MinFraction = decimals, .Grouped = kind == 'n'});
  }
  if (form.find_first_not_of("#0.") != std::string_view::npos) FailOn(form, "unknown number form");
  // Without a point, `point` is the length of the form, and the fraction below is empty.
  const size_t point = std::min(form.find('.'), form.size());
  const std::string_view integer = form.substr(0, point);
  const std::string_view fraction = form.substr(std::min(point + 1, form.size()));
  // Zeros force decimals up to the last one, while the length of the fraction is the limit: "0.0#"
  // shows at least 1 and at most 2.
  const size_t last_zero = fraction.rfind('0');
  number.Round(static_cast<int>(fraction.size()));
  return number.ToText(
      {.MinInteger = static_cast<int>(std::count(integer.begin(), integer.end(), '0')),
       .MinFraction = last_zero == std::string_view::npos ? 0 : static_cast<int>(last_zero + 1)});
}

}  // namespace

std::string FormatArgument::ToText(std::string_view form) const {
  return std::visit(
      [&](const auto& value) -> std::string {
        using T = std::decay_t<decltype(value)>;
        if constexpr (std::is_same_v<T, Integer>) {
          // An empty form must be handled before `form[0]` is read. The sign is kept apart from
          // the magnitude, so even the lowest `int64_t` can be written.
          if (form.empty()) return (value.IsNegative ? "-" : "") + std::to_string(value.Magnitude);
          // Uses the bits at the width of the argument's type: an `int32_t` of -1 gives 8 digits,
          // not 16.
          if (form[0] == 'x' || form[0] == 'X') return ToHex(value.Bits, form);
          return FormatDecimal(Decimal(value.Magnitude, value.IsNegative), form);
        } else if constexpr (std::is_floating_point_v<T>) {
          // Infinity and NaN have no decimal digits, so they ignore the form.
          if (form.empty() || !std::isfinite(value)) return Numbers::ToText(value);
          return FormatDecimal(Decimal(value), form);
        } else if constexpr (std::is_same_v<T, bool>) {
          return Numbers::ToText(value);
        } else {
          return std::string(value);
        }
      },
      value_);
}

std::string FormatArguments(std::string_view format, std::span<const FormatArgument> arguments) {
  std::string text;
  std::string_view rest = format;
  while (!rest.empty()) {
    const size_t brace = std::min(rest.find_first_of("{}"), rest.size());
    text += rest.substr(0, brace);
    rest.remove_prefix(brace);
    if (rest.empty()) break;
    const char opening = rest[0];
    rest.remove_prefix(1);
    // Handles both doubled braces: "{{0}}" yields "{", then "0" as ordinary text, then "}".
    if (rest.starts_with(opening)) {
      text += opening;
      rest.remove_prefix(1);
      continue;
    }
    if (opening == '}') FailOn(format, "a closing brace stands alone");

    const int index = ReadNumber(rest, format);
    if (index < 0 || static_cast<size_t>(index) >= arguments.size()) {
      FailOn(format, "no argument " + std::to_string(index));
    }
    int width = 0;
    if (rest.starts_with(',')) {
      rest.remove_prefix(1);
      width = ReadNumber(rest, format);
    }
    // The form ends at the first closing brace, so it can't contain one.
    const size_t end = rest.find('}');
    if (end == std::string_view::npos) FailOn(format, "a closing brace is missing");
    std::string_view form = rest.substr(0, end);
    rest.remove_prefix(end + 1);
    if (!form.empty()) {
      if (form[0] != ':') FailOn(format, "a colon is expected");
      form.remove_prefix(1);
    }

    const std::string value = arguments[index].ToText(form);
    const size_t length = Text::Utf16Length(value);
    const size_t room = static_cast<size_t>(std::abs(width));
    // A value longer than the width is kept whole. Lengths count 16-bit units, so an emoji fills
    // two places.
    const std::string blanks(room > length ? room - length : 0, ' ');
    text += width < 0 ? value + blanks : blanks + value;
  }
  return text;
}

}  // namespace Pellix::inline Platform
