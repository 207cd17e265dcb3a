#pragma once

#include <concepts>
#include <cstdint>

#include "shared_support/formula/operators.h"

namespace Portway {

/// A token or value in a formula: a number, a truth value as 0 or 1, an `OperatorType`, or the
/// index that `Expression` gives to a name or a list of arguments.
struct FormulaValue {
  TokenType Type;
  int32_t Number;
};

constexpr FormulaValue ToFormulaValue(std::same_as<int32_t> auto number) {
  return {TokenType::Integer, number};
}
constexpr FormulaValue ToFormulaValue(std::same_as<bool> auto truth) {
  return {TokenType::Boolean, truth};
}
constexpr FormulaValue ToFormulaValue(OperatorType op) {
  return {GetOperator(op).Kind, static_cast<int32_t>(op)};
}

constexpr bool IsOperator(FormulaValue value, OperatorType op) {
  return value.Type == GetOperator(op).Kind && value.Number == static_cast<int32_t>(op);
}

}  // namespace Portway
