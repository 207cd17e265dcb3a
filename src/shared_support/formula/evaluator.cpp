#include "shared_support/formula/evaluator.h"

#include <cassert>

#include "platform/system/nesting.h"
#include "platform/text/format.h"
#include "shared_support/formula/formula_exceptions.h"

namespace Portway {

using Pellix::Format;

namespace {

/// The limit for nested formulas, since a formula that needs its own result would never end.
constexpr int kMaxDepth = 8;

}  // namespace

bool Evaluator::Evaluate(std::string_view formula) {
  return Compute(formula, TokenType::Boolean) != 0;
}

int32_t Evaluator::EvaluateInt(std::string_view formula) {
  return Compute(formula, TokenType::Integer);
}

int32_t Evaluator::Compute(std::string_view formula, TokenType type) {
  const Pellix::Nesting nesting(depth_);
  if (depth_ > kMaxDepth) {
    throw InvalidExpressionException("The formula needs its own result");
  }
  auto found = expressions_.find(formula);
  if (found == expressions_.end()) {
    found = expressions_.emplace(formula, Expression(formula, context_)).first;
  }
  const FormulaValue result = found->second.Evaluate();
  if (result.Type == type) return result.Number;
  throw InvalidExpressionException(Format("The result is of type {0}, not {1}", result.Type, type));
}

void Evaluator::ResetExpressions() {
  assert(depth_ == 0);
  expressions_.clear();
}

}  // namespace Portway
