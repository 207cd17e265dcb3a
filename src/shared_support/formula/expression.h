#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "shared_support/formula/formula_variable.h"

namespace Portway {

/// A formula over the names of a context. Its text is read once. Each evaluation reduces a copy of
/// its tokens, which takes no new memory unless a call has several arguments.
class Expression {
 public:
  /// The context is lent for as long as the expression exists. Without one, the formula can only be
  /// checked: names and calls, and all that is computed from them, are `Unknown` then. Throws what
  /// `Tokenize` throws, and `InvalidExpressionException` for an empty formula. All other faults
  /// show in an evaluation.
  Expression(std::string_view formula, const FormulaVariable* context);

  /// Of type `Integer` or `Boolean`; any other type means that the formula has no result. Throws
  /// `InvalidExpressionException` for names that are missing and values that do not fit, and what
  /// the called methods throw.
  FormulaValue Evaluate();

 private:
  class Evaluation;

  /// As it stands in the formula, or two that a dot joins. Kept with what it was found to mean.
  struct Name {
    std::string Text;
    int32_t Left = -1;
    int32_t Right = -1;
    const FormulaVariable* Variable = nullptr;
  };

  int32_t Join(int32_t left, int32_t right);

  const FormulaVariable* context_;
  std::vector<FormulaValue> tokens_;
  std::vector<Name> names_;
};

}  // namespace Portway
