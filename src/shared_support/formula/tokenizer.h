#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "shared_support/formula/formula_value.h"

namespace Portway {

/// A word of a formula.
struct Token {
  FormulaValue Value;
  std::string Name{};  // Only for objects, whose value has only a type.
};

/// The most words that a formula may have; each blank counts as one.
constexpr int kMaxTokens = 250;

/// Skips blanks and what means nothing, such as a lone "=". Throws `FatalException` for formulas
/// that are too long, `InvalidExpressionException` for invalid characters.
std::vector<Token> Tokenize(std::string_view formula);

}  // namespace Portway
