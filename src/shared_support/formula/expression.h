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
  FormulaValue Run(const FormulaProgram::Step& step, const FormulaValue* values);
  FormulaValue Read(FormulaProgram::Name& name) const;
  FormulaValue Call(FormulaProgram::Call& call, const FormulaValue* values) const;
  FormulaValue ApplyUnary(OperatorType op, FormulaValue operand) const;
  FormulaValue ApplyBinary(OperatorType op, FormulaValue left, FormulaValue right) const;

  const FormulaVariable& FindVariable(const std::string& name) const;
  const FormulaVariable& FindObject(const std::string& function) const;
  const FormulaMethod& FindMethod(const FormulaVariable& variable, const std::string& function,
                                  std::span<const FormulaValue> arguments) const;
  bool AreEqual(FormulaValue left, FormulaValue right) const;
  std::string ToText(FormulaValue value) const;

  FormulaProgram program_;
  const FormulaVariable* context_;
};

}  // namespace Portway
