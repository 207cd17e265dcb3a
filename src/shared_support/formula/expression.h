#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "shared_support/formula/formula_variable.h"

namespace Portway {

/// A formula over the names of a context. Its text is parsed only once. Each evaluation reduces a
/// copy of its tokens; after the first one, only calls with several arguments allocate memory.
class Expression {
 public:
  /// `context` must outlive the expression. Without one, the formula can only be checked: names and
  /// calls, and all that is computed from them, are `Unknown` then. Throws what `Tokenize` throws,
  /// and `InvalidExpressionException` for an empty formula. All other faults show in an evaluation.
  Expression(std::string_view formula, const FormulaVariable* context);

  /// Of type `Integer` or `Boolean`; any other type means that the formula has no result. Throws
  /// the exceptions of formula_exceptions.h, and what the called methods throw.
  FormulaValue Evaluate();

 private:
  class Evaluation;

  /// A name in the formula, or two joined by a dot: then `Left` and `Right` are their indices.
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
