#include "backend/json/json_writer.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <utility>

#include "platform/text/decimal.h"

namespace Corvane::Tarvo::inline Json {

using Pellix::Decimal;

namespace {

/// By character, the symbol that follows the backslash; 0 if the character needs no escape.
constexpr std::array<char, 256> kEscapes = [] {
  std::array<char, 256> escapes{};
  for (int c = 0; c < ' '; c++) escapes[c] = 'u';
  escapes['\b'] = 'b';
  escapes['\t'] = 't';
  escapes['\n'] = 'n';
  escapes['\f'] = 'f';
  escapes['\r'] = 'r';
  for (const char c : {'"', '/', '\\'}) escapes[c] = c;
  return escapes;
}();

constexpr size_t kLongestEscape = 6;

/// Writes the escaped character to `at`, and returns the position after it. `escape`: its entry in
/// `kEscapes`.
char* WriteEscaped(char* at, char c, char escape) {
  *at++ = '\\';
  *at++ = escape;
  if (escape != 'u') return at;
  for (const char digit : {'0', '0', "01"[c >> 4], "0123456789ABCDEF"[c & 15]}) *at++ = digit;
  return at;
}

std::string FormatReal(Decimal value) {
  value.Round(1);
  return value.ToText({.MinInteger = 1, .MinFraction = 1});
}

}  // namespace

JsonWriter::JsonWriter(const Options& options)
    : buffer_(options.ExpectedSize, '\0'),
      at_(buffer_.data()),
      end_(at_ + buffer_.size()),
      rounds_reals_(options.RoundsReals) {}

std::string JsonWriter::TakeText() {
  buffer_.resize(GetSize());
  return std::move(buffer_);
}

void JsonWriter::Grow(size_t size) {
  const size_t used = GetSize();
  buffer_.resize(std::max(2 * buffer_.size(), used + size));
  at_ = buffer_.data() + used;
  end_ = buffer_.data() + buffer_.size();
}

void JsonWriter::WriteInteger(int64_t value) {
  constexpr size_t kLongest = 20;
  MakeRoom(kLongest);
  at_ = std::to_chars(at_, at_ + kLongest, value).ptr;
}

void JsonWriter::WriteReal(float value) {
  rounds_reals_ ? Write(FormatReal(Decimal(value))) : WriteAllDigits(value);
}

void JsonWriter::WriteReal(double value) {
  if (!rounds_reals_) return WriteAllDigits(value);
  // Rounded to 15 digits, some doubles beyond `kLargest` would become too large to be read.
  constexpr double kLargest = 1.79769313486231e308;
  if (std::isfinite(value)) value = std::clamp(value, -kLargest, kLargest);
  Write(FormatReal(Decimal(value)));
}

void JsonWriter::WriteAllDigits(double value) {
  constexpr size_t kLongest = 24;
  MakeRoom(kLongest);
  if (!std::isfinite(value)) value = 0;
  // The exponent distinguishes reals from integers.
  at_ = std::to_chars(at_, at_ + kLongest, value, std::chars_format::scientific).ptr;
}

void JsonWriter::WriteText(std::string_view value) {
  MakeRoom(value.size() + 2);
  *at_++ = '"';
  for (size_t i = 0; i < value.size(); i++) {
    const char c = value[i];
    const char escape = kEscapes[static_cast<unsigned char>(c)];
    if (escape == 0) {
      *at_++ = c;
      continue;
    }
    MakeRoom(kLongestEscape + value.size() - i);
    at_ = WriteEscaped(at_, c, escape);
  }
  *at_++ = '"';
}

void JsonWriter::WriteKey(std::string_view key) {
  Separate('{');
  MakeRoom(kLongestEscape * key.size() + 3);
  *at_++ = '"';
  for (const char c : key) {
    const char escape = c == '/' ? '\0' : kEscapes[static_cast<unsigned char>(c)];
    if (escape == 0) {
      *at_++ = c;
    } else {
      at_ = WriteEscaped(at_, c, escape);
    }
  }
  *at_++ = '"';
  *at_++ = ':';
}

}  // namespace Corvane::Tarvo::inline Json
