#pragma once

#include <string>
#include <string_view>

#include "shared_support/formula/formula_program.h"
#include "shared_support/formula/formula_variable.h"

namespace Portway {

/// A formula over the names of a context. It is compiled once and then runs without allocating.
class Expression {
 public:
  /// The context is lent for as long as the expression exists. Throws as `CompileFormula`.
  Expression(std::string_view formula, const FormulaVariable& context)
      : program_(CompileFormula(formula)), context_(&context) {}

  /// Of type `Integer` or `Boolean`; any other type means that the formula has no result. Throws
  /// `InvalidExpressionException` for names that are missing and values that do not fit, and what
  /// the called methods throw.
  FormulaValue Evaluate();

 private:
  FormulaProgram program_;
  const FormulaVariable* context_;
};

}  // namespace Portway
