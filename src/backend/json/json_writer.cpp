#include "backend/json/json_writer.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <utility>

#include "platform/decimal.h"

namespace Corvane::Tarvo::inline Json {

using Pellix::Decimal;

namespace {

/// What the last writer leaves for the next one. The account is written for each command, and the
/// system takes its time to hand out memory of that size.
thread_local std::string spare_buffer;

/// The letter after the backslash; 0 for characters that stand for themselves.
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

std::string FormatReal(Decimal value) {
  value.Round(1);
  return value.ToText({.MinInteger = 1, .MinFraction = 1});
}

}  // namespace

JsonWriter::JsonWriter()
    : buffer_(std::exchange(spare_buffer, {})), at_(buffer_.data()), end_(at_ + buffer_.size()) {}

JsonWriter::~JsonWriter() { spare_buffer = std::move(buffer_); }

void JsonWriter::Grow(size_t size) {
  const size_t used = GetSize();
  buffer_.resize(std::max({size_t{1024}, 2 * buffer_.size(), used + size}));
  at_ = buffer_.data() + used;
  end_ = buffer_.data() + buffer_.size();
}

void JsonWriter::WriteInteger(int64_t value) {
  constexpr size_t kLongest = 20;
  MakeRoom(kLongest);
  at_ = std::to_chars(at_, at_ + kLongest, value).ptr;
}

void JsonWriter::WriteReal(float value) { Write(FormatReal(Decimal(value))); }
void JsonWriter::WriteReal(double value) { Write(FormatReal(Decimal(value))); }

void JsonWriter::WriteText(std::string_view value) {
  constexpr size_t kLongestEscape = 6;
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
    *at_++ = '\\';
    *at_++ = escape;
    if (escape != 'u') continue;
    for (const char digit : {'0', '0', "01"[c >> 4], "0123456789ABCDEF"[c & 15]}) *at_++ = digit;
  }
  *at_++ = '"';
}

void JsonWriter::WriteKey(std::string_view key) {
  Separate('{');
  Write("\"");
  Write(key);
  Write("\":");
}

}  // namespace Corvane::Tarvo::inline Json
