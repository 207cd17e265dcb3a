#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <limits>
#include <string_view>
#include <type_traits>

#include "platform/system/exception.h"

namespace Portway::SharedUtils {

/// A text that is not a number, or whose number is out of range.
class NumberException : public Pellix::Exception {
 public:
  using Exception::Exception;
};

// Blanks around the number are allowed. Invalid texts throw a `NumberException`.
int32_t Parse(std::string_view text);
/// Up to 8 digits without prefix or sign, read as the number's bits: "FFFFFFFF" gives -1.
int32_t ConvertHexStringToInt(std::string_view text);

// Results wrap at 32 bits, as on the backend.
constexpr int32_t AddWrapped(int32_t a, int32_t b) {
  return static_cast<int32_t>(static_cast<uint32_t>(a) + static_cast<uint32_t>(b));
}
constexpr int32_t MultiplyWrapped(int32_t a, int32_t b) {
  return static_cast<int32_t>(static_cast<uint32_t>(a) * static_cast<uint32_t>(b));
}
/// Fills with zeros from the left. Only the lowest five bits of `bits` count.
constexpr int32_t UnsignedRightShift(int32_t value, int32_t bits) {
  return static_cast<int32_t>(static_cast<uint32_t>(value) >> (bits & 31));
}

// Results are clamped to 32 bits, so that large prices and balances don't turn negative.
constexpr int32_t Saturate(int64_t value) {
  return static_cast<int32_t>(std::clamp<int64_t>(value, std::numeric_limits<int32_t>::min(),
                                                  std::numeric_limits<int32_t>::max()));
}
constexpr int32_t AddSaturated(int32_t a, int32_t b) { return Saturate(int64_t{a} + b); }
constexpr int32_t MultiplySaturated(int32_t a, int32_t b) { return Saturate(int64_t{a} * b); }

/// The quotient cut toward zero, for divisors that content or the backend sets: 0 throws an
/// `ArgumentException` instead of ending the process.
template <std::signed_integral T>
T Divide(T dividend, std::type_identity_t<T> divisor) {
  if (divisor == 0) throw Pellix::ArgumentException("Division by zero");
  // The smallest number has no positive counterpart; it stays as it is, as on the backend.
  if (divisor == -1) return static_cast<T>(0 - static_cast<std::make_unsigned_t<T>>(dividend));
  return dividend / divisor;
}

}  // namespace Portway::SharedUtils
