#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "shared_support/formula/formula_method.h"

namespace Portway {

class FormulaVariable;

/// A compiled formula: steps in the order in which the language evaluates, each with one result.
struct FormulaProgram {
  /// Where a value lies while the program runs: results by step, constants from `CONSTANTS` on.
  using Place = uint16_t;
  static constexpr Place CONSTANTS = 250;
  static constexpr size_t PLACES = 2 * CONSTANTS;

  enum class Action { Read, Call, ApplyUnary, ApplyBinary, MissOperand };
  struct Step {
    Action What;
    OperatorType Operator;
    Place Left;  // For the first two actions, an index of `Names` or `Calls`.
    Place Right;
  };

  // Both remember what they found when they ran first.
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
  /// The number of an object, which only faulty formulas compute with, is an index of `Names`.
  std::vector<FormulaValue> Constants;
  std::vector<Name> Names;
  std::vector<Call> Calls;
  Place Result = 0;
};

/// Throws what `Tokenize` throws, and `InvalidExpressionException` for an empty formula. All other
/// faults show when the program runs, in their turn.
FormulaProgram CompileFormula(std::string_view formula);

}  // namespace Portway
