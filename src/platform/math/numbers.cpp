/*
 * Converts numbers to and from text with `std::from_chars` and `std::to_chars`, which ignore the
 * locale, and converts floating-point numbers to integers with saturation. The public functions
 * choose the type, the base or the number of digits, and the templates `Parse`, `ToShortText` and
 * `Saturate` do the work. Parsing accepts a text only if all of it, apart from blanks around it,
 * is a number.
 */
#include "platform/math/numbers.h"

#include <charconv>
#include <cmath>
#include <limits>

namespace Pellix::inline Platform {

namespace {

std::string_view TrimBlanks(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\n\v\f\r";
  const size_t first = text.find_first_not_of(kBlanks);
  // Text without anything but blanks becomes empty, which `Parse` reports as `BadFormat`.
  if (first == std::string_view::npos) return {};
  return text.substr(first, text.find_last_not_of(kBlanks) - first + 1);
}

template <class T, class... Form>
Numbers::ParseResult Parse(std::string_view text, T& value, Form... form) {
  text = TrimBlanks(text);
  if (text.starts_with('+')) {
    text.remove_prefix(1);
    // `from_chars` accepts no plus sign, so it is removed above; without this check, "+-5" would
    // pass as -5.
    if (text.starts_with('-')) return Numbers::ParseResult::BadFormat;
  }
  // For an unsigned type, a negative number is well-formed but out of range.
  const bool negative_unsigned = std::is_unsigned_v<T> && text.starts_with('-');
  // "-5" is parsed as 5 and then reported as out of range, while "-0" is a valid 0.
  if (negative_unsigned) text.remove_prefix(1);
  T parsed{};
  const auto [end, error] =
      std::from_chars(text.data(), text.data() + text.size(), parsed, form...);
  // Checked before the range, so that a number with too many digits and a letter behind them is
  // `BadFormat`.
  if (end != text.data() + text.size() || error == std::errc::invalid_argument) {
    return Numbers::ParseResult::BadFormat;
  }
  if (error == std::errc::result_out_of_range || (negative_unsigned && parsed != 0)) {
    return Numbers::ParseResult::OutOfRange;
  }
  value = parsed;
  return Numbers::ParseResult::Ok;
}

template <class T>
std::string ToShortText(T value, int digits) {
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
  // Negative zero also ends here; `to_chars` would write it as "-0".
  if (value == 0) return "0";
  char buffer[32];
  const auto [end, error] =
      std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::general, digits);
  std::string text(buffer, end);
  const size_t exponent = text.find('e');
  if (exponent != std::string::npos) text[exponent] = 'E';
  return text;
}

template <class Integer, class Float>
Integer Saturate(Float value) {
  using Limits = std::numeric_limits<Integer>;
  // Casting NaN or a value out of range would be undefined behavior, so these cases are handled
  // before the cast.
  if (std::isnan(value)) return 0;
  // The limits are compared as floats: the greatest integer rounds up to the power of two above it.
  if (value >= static_cast<Float>(Limits::max())) return Limits::max();
  // For an unsigned type the least value is 0, so negative values give 0.
  if (value <= static_cast<Float>(Limits::min())) return Limits::min();
  return static_cast<Integer>(value);
}

}  // namespace

Numbers::ParseResult Numbers::ParseInt32(std::string_view text, int32_t& value) {
  return Parse(text, value, 10);
}
Numbers::ParseResult Numbers::ParseUInt32(std::string_view text, uint32_t& value) {
  return Parse(text, value, 10);
}
Numbers::ParseResult Numbers::ParseInt64(std::string_view text, int64_t& value) {
  return Parse(text, value, 10);
}
Numbers::ParseResult Numbers::ParseFloat(std::string_view text, float& value) {
  return Parse(text, value);
}
Numbers::ParseResult Numbers::ParseDouble(std::string_view text, double& value) {
  return Parse(text, value);
}
Numbers::ParseResult Numbers::ParseHex(std::string_view text, uint32_t& value) {
  return Parse(text, value, 16);
}

std::string Numbers::ToText(float value) { return ToShortText(value, 7); }
std::string Numbers::ToText(double value) { return ToShortText(value, 15); }

int32_t Numbers::ToInt32(float value) { return Saturate<int32_t>(value); }
uint32_t Numbers::ToUInt32(float value) { return Saturate<uint32_t>(value); }
int64_t Numbers::ToInt64(double value) { return Saturate<int64_t>(value); }

double Numbers::RoundHalfEven(double value) {
  const double down = std::floor(value);
  const double rest = value - down;
  if (rest < 0.5) return down;
  if (rest > 0.5) return down + 1;
  // A tie goes to the even neighbor: for -2.5, `down` is -3, which is odd, so the result is -2.
  return std::fmod(down, 2) == 0 ? down : down + 1;
}

}  // namespace Pellix::inline Platform
