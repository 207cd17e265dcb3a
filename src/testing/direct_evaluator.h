#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "shared_support/formula/formula_variable.h"

namespace Portway {

/// The formula language as the backend runs it: each time anew, on the list of tokens. Slow, and
/// simple enough to be checked by reading. Compiled formulas are held against it.
class DirectEvaluator {
 public:
  explicit DirectEvaluator(const FormulaVariable& context) : context_(&context) {}

  /// As `Expression` does.
  FormulaValue Evaluate(std::string_view formula) const;

 private:
  using Value = std::variant<int32_t, bool, std::string>;
  struct Token {
    TokenType Type;
    Value Content;
    OperatorType Operator = OperatorType::Plus;
    std::vector<Token> Parameters{};
  };
  using Tokens = std::vector<Token>;

  static Tokens Scan(const std::u16string& text, const std::string& formula);
  static size_t ScanToken(const std::u16string& text, size_t start);
  static void AddToken(const std::u16string& text, size_t start, size_t end, Tokens& tokens);

  static std::pair<size_t, size_t> FindInnermostExpression(const Tokens& tokens, Tokens& found);
  static void Replace(Tokens& tokens, size_t start, size_t end, const Token& value);
  Token EvaluateSimple(Tokens tokens) const;
  Token CalcUnary(OperatorType op, Token operand) const;
  Token CalcBinary(OperatorType op, Token left, Token right) const;
  Token ResolveReference(const Token& operand) const;
  Token ResolveFunction(const Token& function, const Token& parameters) const;

  static Token ToToken(FormulaValue value, const std::string& name);
  static Token Wrap(int64_t number);
  static std::string ToText(const Value& value);

  const FormulaVariable* context_;
};

}  // namespace Portway
