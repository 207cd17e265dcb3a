#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "shared_support/formula/formula_value.h"

namespace Portway {

/// An operand or operator of a formula.
struct Token {
  FormulaValue Value;
  std::string Name{};  // Only for the type `Object`, whose `Number` is 0.
};

/// The most words that a formula may have; each blank counts as one.
constexpr int kMaxTokens = 250;

/// Skips blanks, and short words without a meaning, such as "=". Throws `FatalException` for
/// formulas that are too long, `InvalidExpressionException` for invalid words.
std::vector<Token> Tokenize(std::string_view formula);

}  // namespace Portway
