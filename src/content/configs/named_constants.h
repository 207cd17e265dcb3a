#pragma once

#include <cassert>
#include <optional>
#include <string_view>
#include <type_traits>

#include "platform/system/for_each.h"
#include "platform/text/text.h"

namespace Vantor::inline Configs {

/// Declares constants of a class as (type, NAME, value), so that `FindConstant` knows them.
#define VANTOR_NAMED_CONSTANTS(...)                   \
  PELLIX_FOR_EACH(VANTOR_CONSTANT_FIELD, __VA_ARGS__) \
  static void VisitConstants(auto&& visit) { PELLIX_FOR_EACH(VANTOR_CONSTANT_VISIT, __VA_ARGS__) }
#define VANTOR_CONSTANT_FIELD(constant) VANTOR_CONSTANT_FIELD_OF constant
#define VANTOR_CONSTANT_FIELD_OF(Type, name, ...) static constexpr Type name = __VA_ARGS__;
#define VANTOR_CONSTANT_VISIT(constant) VANTOR_CONSTANT_VISIT_OF constant
#define VANTOR_CONSTANT_VISIT_OF(Type, name, ...) visit(#name, name);

/// The constant of `Class` with this name, ignoring case. If there is one, it must be a `T`.
template <class T, class Class>
std::optional<T> FindConstant(std::string_view name) {
  std::optional<T> found;
  Class::VisitConstants([&]<class Type>(std::string_view constant, const Type& value) {
    if (!Pellix::Text::EqualsIgnoreCase(constant, name)) return;
    if constexpr (std::is_same_v<Type, T>) found = value;
    assert(found && "the constant is of another type");
  });
  return found;
}

}  // namespace Vantor::inline Configs
