#pragma once

#include <array>
#include <span>
#include <string_view>
#include <utility>

#include "shared_support/formula/formula_value.h"

namespace Portway {

template <auto Method>
struct FormulaCall;

template <class T, class Result, class... Parameters, Result (T::*Method)(Parameters...) const>
struct FormulaCall<Method> {
  static constexpr std::array<TokenType, sizeof...(Parameters)> TYPES = {
      ToFormulaValue(Parameters()).Type...};

  static FormulaValue Run(const void* object, const FormulaValue* arguments) {
    return Run(object, arguments, std::index_sequence_for<Parameters...>());
  }

 private:
  template <size_t... I>
  static FormulaValue Run(const void* object, [[maybe_unused]] const FormulaValue* arguments,
                          std::index_sequence<I...>) {
    return ToFormulaValue(
        (static_cast<const T*>(object)->*Method)(static_cast<Parameters>(arguments[I].Number)...));
  }
};

/// A method that formulas can call by name. A class lists its methods in a static member function
/// `GetFormulaMethods`, which returns a span of a constant table.
struct FormulaMethod {
  /// `Method` is a const member function of the class itself, not of a base. Its parameters and its
  /// result are `int32_t` or `bool`.
  template <auto Method>
  static constexpr FormulaMethod Of(std::string_view name) {
    return {name, FormulaCall<Method>::TYPES, FormulaCall<Method>::Run};
  }

  std::string_view Name;
  std::span<const TokenType> Parameters;
  FormulaValue (*Run)(const void* object, const FormulaValue* arguments);
};

}  // namespace Portway
