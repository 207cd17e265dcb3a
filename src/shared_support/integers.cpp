/*
 * Reads decimal and hexadecimal numbers with the platform's parser and turns a failed parse into a
 * `NumberException` that quotes the text.
 */
#include "shared_support/integers.h"

#include "platform/math/numbers.h"
#include "platform/text/format.h"

namespace Portway::SharedUtils {

using Pellix::Format;
using Pellix::Numbers;

namespace {

void Check(Numbers::ParseResult result, std::string_view text) {
  if (result == Numbers::ParseResult::Ok) return;
  const bool is_too_big = result == Numbers::ParseResult::OutOfRange;
  throw NumberException(Format(is_too_big ? "Too big a number: {0}" : "Not a number: {0}", text));
}

}  // namespace

int32_t Parse(std::string_view text) {
  int32_t number = 0;
  Check(Numbers::ParseInt32(text, number), text);
  return number;
}

int32_t ConvertHexStringToInt(std::string_view text) {
  // A sign anywhere becomes a format failure before the digits are read, so "-1" throws; the bits
  // of -1 have to be written as "FFFFFFFF".
  const bool has_sign = text.find_first_of("+-") != std::string_view::npos;
  uint32_t bits = 0;
  Check(has_sign ? Numbers::ParseResult::BadFormat : Numbers::ParseHex(text, bits), text);
  return static_cast<int32_t>(bits);
}

}  // namespace Portway::SharedUtils
