#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "platform/math/numbers.h"
#include "platform/text/enum_table.h"

namespace Pellix {

/// Reads the parameters of nodes. A tree's file contains each parameter's value and type name as
/// text.
class NodeParameters {
 public:
  using Texts = std::vector<std::string>;

  template <class T>
  static std::string GetTypeName() {
    if constexpr (std::is_enum_v<T>) return GetEnumName(typeid(T));
    if constexpr (std::is_same_v<T, int32_t>) return "int";
    if constexpr (std::is_same_v<T, uint32_t>) return "uint";
    if constexpr (std::is_same_v<T, float>) return "float";
    if constexpr (std::is_same_v<T, bool>) return "bool";
    if constexpr (std::is_same_v<T, std::string>) return "string";
    if constexpr (std::is_same_v<T, Texts>) return "string[]";
  }
  /// Files may use short names, such as "int", or full ones, such as "System.Int32".
  static bool IsNameOf(std::string_view written, std::string_view type_name);

  /// Throws if the text isn't a valid `T`. Enumerators are given by their exact name or number.
  template <class T>
  static T Parse(std::string_view text) {
    T value{};
    if (!TryParse(text, value)) Refuse(text, GetTypeName<T>());
    return value;
  }
  /// Parses and removes the first of `texts`.
  template <class T>
  static void ParseNext(std::span<const std::string_view>& texts, T& value) {
    value = Parse<T>(texts.front());
    texts = texts.subspan(1);
  }

  /// The value in a form that `Format` can write.
  static const auto& Show(const auto& value) { return value; }
  static std::string Show(const Texts& texts);

 private:
  static std::string GetEnumName(const std::type_info& type);
  [[noreturn]] static void Refuse(std::string_view text, std::string_view type_name);

  static bool TryParse(std::string_view text, int32_t& value);
  static bool TryParse(std::string_view text, uint32_t& value);
  static bool TryParse(std::string_view text, float& value);
  static bool TryParse(std::string_view text, bool& value);
  static bool TryParse(std::string_view text, std::string& value);
  /// Reads a list such as "[a,b]". Blanks belong to the items.
  static bool TryParse(std::string_view text, Texts& value);
  template <class E>
  requires std::is_enum_v<E>
  static bool TryParse(std::string_view text, E& value) {
    int32_t number = -1;
    TryParse(text, number);
    value = EnumTable<E>::Find(text).value_or(E{number});
    return EnumTable<E>::IsDefined(value);
  }
};

}  // namespace Pellix
