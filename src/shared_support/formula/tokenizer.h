#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "shared_support/formula/formula_value.h"

namespace Portway {

/// A word of a formula.
struct Token {
  FormulaValue Value;
  std::string Name{};  // Of an object, whose value has only a type.
};

/// The words that a formula may have; every blank counts as one.
constexpr int kMaxTokens = 250;

/// Blanks are left out, and so is what means nothing, such as a lone "=". Throws `FatalException`
/// for formulas that are too long, `InvalidExpressionException` for characters that fit nowhere.
std::vector<Token> Tokenize(std::string_view formula);

}  // namespace Portway
