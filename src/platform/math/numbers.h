#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Pellix::inline Platform {

/// Numbers to and from text, the same on every machine: "." before decimals, no grouping.
class Numbers {
 public:
  enum class ParseResult { Ok, BadFormat, OutOfRange };

  // Blanks around the number and a leading sign are allowed. `value` changes only on `Ok`.
  static ParseResult ParseInt32(std::string_view text, int32_t& value);
  static ParseResult ParseUInt32(std::string_view text, uint32_t& value);
  static ParseResult ParseInt64(std::string_view text, int64_t& value);
  static ParseResult ParseFloat(std::string_view text, float& value);
  static ParseResult ParseDouble(std::string_view text, double& value);
  /// Hexadecimal digits without a prefix.
  static ParseResult ParseHex(std::string_view text, uint32_t& value);

  static std::string ToText(int32_t value) { return std::to_string(value); }
  static std::string ToText(uint32_t value) { return std::to_string(value); }
  static std::string ToText(int64_t value) { return std::to_string(value); }
  static std::string ToText(uint64_t value) { return std::to_string(value); }
  /// At most 7 significant digits and no trailing zeros: 5 gives "5", 0.1 "0.1", 1e9 "1E+09".
  static std::string ToText(float value);
  /// At most 15 significant digits and no trailing zeros.
  static std::string ToText(double value);
  static std::string ToText(bool value) { return value ? "True" : "False"; }

  // Round toward zero. Values out of range give the nearest limit, and NaN gives 0.
  static int32_t ToInt32(float value);
  static uint32_t ToUInt32(float value);
  static int64_t ToInt64(double value);

  /// 2.5 gives 2, 3.5 gives 4.
  static double RoundHalfEven(double value);
};

}  // namespace Pellix::inline Platform
