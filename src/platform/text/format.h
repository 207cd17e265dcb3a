#pragma once

#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

#include "platform/scenes/object.h"
#include "platform/system/exception.h"
#include "platform/text/enum_table.h"

namespace Pellix::inline Platform {

/// A placeholder is malformed, or its argument is missing.
class FormatError : public Exception {
 public:
  using Exception::Exception;
};

/// One value to be put into a text. May refer to its source, so use it only for a call of `Format`.
class FormatArgument {
 public:
  FormatArgument(bool value) : value_(value) {}
  template <std::integral T>
  FormatArgument(T value)
      : value_(Integer{value < 0 ? 0 - static_cast<uint64_t>(value) : static_cast<uint64_t>(value),
                       static_cast<uint64_t>(static_cast<std::make_unsigned_t<T>>(value)),
                       value < 0}) {}
  FormatArgument(float value) : value_(value) {}
  FormatArgument(double value) : value_(value) {}
  FormatArgument(std::string_view value) : value_(value) {}
  FormatArgument(const char* value) : value_(std::string_view(value ? value : "")) {}
  FormatArgument(const std::string& value) : value_(std::string_view(value)) {}
  FormatArgument(const Object& value) : value_(value.ToText()) {}
  template <class E>
  requires std::is_enum_v<E> FormatArgument(E value) : value_(EnumTable<E>::GetName(value)) {}

  std::string ToText(std::string_view form) const;

 private:
  struct Integer {
    uint64_t Magnitude;
    uint64_t Bits;  // In two's complement of the source's own width.
    bool IsNegative;
  };

  std::variant<bool, Integer, float, double, std::string_view, std::string> value_;
};

std::string FormatArguments(std::string_view format, std::span<const FormatArgument> arguments);

/// Replaces "{0}", "{1,8}", "{2:n0}" and the like by the arguments; "{{" and "}}" are braces. After
/// the comma stands a width (negative: aligned left), after the colon a form: n0 to n9 groups
/// thousands, F0 to F9 gives fixed decimals, x or X8 hexadecimal digits, and a pattern such as
/// "#.##" or "0.0" decimal digits, where "#" omits zeros at the ends. Halves are rounded away from
/// zero. Throws `FormatError`.
template <class... Arguments>
std::string Format(std::string_view format, const Arguments&... arguments) {
  if constexpr (sizeof...(arguments) == 0) {
    return FormatArguments(format, {});
  } else {
    const FormatArgument list[] = {arguments...};
    return FormatArguments(format, list);
  }
}

}  // namespace Pellix::inline Platform
