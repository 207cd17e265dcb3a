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

/// One value to be put into a text. May refer to its source, which must outlive it.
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
    uint64_t Bits;  // Two's complement, as wide as the argument's type.
    bool IsNegative;
  };

  std::variant<bool, Integer, float, double, std::string_view, std::string> value_;
};

std::string FormatArguments(std::string_view format, std::span<const FormatArgument> arguments);

/// Replaces "{INDEX}", "{INDEX,WIDTH}" and "{INDEX:FORM}" by the arguments; "{{" and "}}" are
/// braces. A negative width aligns left. Forms of numbers: "F2" has 2 decimals, "n2" also groups
/// thousands, "X8" has at least 8 hexadecimal digits ("x8": in lower case), and patterns such as
/// "0.0" or "#.##" have decimals, where "#" omits zeros at the ends. Halves are rounded away from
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
