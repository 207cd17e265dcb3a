#pragma once

#include <cstdint>
#include <string_view>

#include "core/collections/text_map.h"
#include "shared_support/formula/expression.h"

namespace Portway {

/// Evaluates the formulas of content: short texts over numbers and truth values, such as
/// "const.baseHealth * character.getLevelValue->() / 100". Parsed formulas are kept. A method that
/// a formula calls may evaluate formulas itself.
class Evaluator {
 public:
  /// `context` holds the names that formulas may use. It must outlive the evaluator.
  explicit Evaluator(const FormulaVariable& context) : context_(&context) {}

  // These throw if the formula is invalid or has a result of another type, or if a method throws.
  bool Evaluate(std::string_view formula);
  int32_t EvaluateInt(std::string_view formula);

  /// Removes all parsed formulas. Not to be called while a formula is evaluated.
  void ResetExpressions();

 private:
  int32_t Compute(std::string_view formula, TokenType type);

  const FormulaVariable* context_;
  Pellix::TextMap<Expression> expressions_;
  int depth_ = 0;
};

}  // namespace Portway
