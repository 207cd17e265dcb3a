#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "shared_support/formula/formula_method.h"

namespace Portway {

class FormulaVariable;

/// A compiled formula: its operators in the order in which they are applied.
struct FormulaProgram {
  /// Where an operand is found: the results of the steps come first, then the three lists below.
  using Place = uint16_t;
  static constexpr Place FIRST_CONSTANT = 1000;
  static constexpr Place FIRST_NAME = 2000;
  static constexpr Place FIRST_CALL = 3000;

  /// A comma only passes its left operand on: argument lists are put together beforehand.
  struct Step {
    OperatorType Operator;
    Place Left;
    Place Right;
  };

  // Both keep what they found when they ran first.
  struct Name {
    std::string Text;
    const FormulaVariable* Variable = nullptr;
  };
  struct Call {
    std::string Function;
    std::vector<Place> Arguments;
    const FormulaVariable* Variable = nullptr;
    const FormulaMethod* Methods = nullptr;  // The table that `Method` is from.
    const FormulaMethod* Method = nullptr;
  };

  std::vector<Step> Steps;
  /// Only faulty formulas compute with anything but numbers and truth values: with their own
  /// operators, and with names that nobody reads, whose number is an index of `Names`.
  std::vector<FormulaValue> Constants;
  std::vector<Name> Names;
  std::vector<Call> Calls;
  Place Result = 0;
  /// Why the formula ends in an error after these steps; empty if it doesn't.
  std::string Fault;
};

/// Throws what `Tokenize` throws, and `InvalidExpressionException` for an empty formula. All other
/// faults show when the program runs, in their turn.
FormulaProgram CompileFormula(std::string_view formula);

}  // namespace Portway
