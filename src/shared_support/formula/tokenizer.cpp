#include "shared_support/formula/tokenizer.h"

#include <algorithm>
#include <array>

#include "platform/text/text.h"
#include "player_model/rule_exception.h"
#include "shared_support/formula/formula_exceptions.h"

namespace Portway {

using Vantor::TarvoShared::FatalException;

namespace {

// Operators are recognised by their hash alone, as on the backend. So a few other pairs of
// characters pass for operators: "%7" is "&&".

constexpr uint32_t HashOf(auto word) {
  uint32_t hash = 0;
  for (const auto character : word) hash = hash * 17 + static_cast<uint32_t>(character);
  return hash;
}

constexpr int8_t kNoDelimiter = -2;
constexpr int8_t kBlank = -1;

/// By hash: `kNoDelimiter`, `kBlank` or an `OperatorType`, the binary one where two share a symbol.
constexpr auto kDelimiters = [] {
  std::array<int8_t, 4608> delimiters{};
  delimiters.fill(kNoDelimiter);
  for (const size_t blank : {' ', '\n', '\r', '\t', '\f'}) delimiters[blank] = kBlank;
  for (const Operator& op : kOperators) {
    delimiters[HashOf(op.Symbol)] = static_cast<int8_t>(op.Type);
  }
  return delimiters;
}();

[[noreturn]] void Refuse(std::u16string_view word) {
  throw InvalidExpressionException("No formula may contain '" + Pellix::Text::ToUtf8(word) + "'");
}

int FindDelimiter(std::u16string_view word) {
  const uint32_t hash = HashOf(word);
  if (hash >= kDelimiters.size()) Refuse(word);
  return kDelimiters[hash];
}

bool IsDelimiter(std::u16string_view word) { return FindDelimiter(word) != kNoDelimiter; }
bool IsBlank(char16_t c) { return c < 0x80 && kDelimiters[c] == kBlank; }
bool IsDigit(char16_t c) { return c >= '0' && c <= '9'; }
bool IsLetter(char16_t c) { return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); }
bool IsLetterOrDigit(char16_t c) { return IsLetter(c) || IsDigit(c); }

/// The length of the first word of `text`, which is not empty: a delimiter of two characters or
/// one, or all up to the next delimiter.
size_t MeasureWord(std::u16string_view text) {
  const size_t last = text.size() - 1;
  if (last == 0) return 1;
  for (size_t i = 0; i < last; i++) {
    if (IsDelimiter(text.substr(i, 2))) return i == 0 ? 2 : i;
    if (IsDelimiter(text.substr(i, 1))) return i == 0 ? 1 : i;
  }
  return IsDelimiter(text.substr(last)) ? last : text.size();
}

/// Whether a "+" or "-" after this token is the sign of what follows it.
bool IsBeforeSign(const Token& token) {
  return token.Value.Type == TokenType::OperatorBinary ||
         IsOperator(token.Value, OperatorType::OpenParen);
}

void AddToken(std::u16string_view word, std::vector<Token>& tokens) {
  if (IsBlank(word[0])) return;
  const bool is_true = word == u"True" || word == u"true";
  if (is_true || word == u"False" || word == u"false") {
    tokens.push_back({ToFormulaValue(is_true)});
    return;
  }
  if (std::ranges::all_of(word, IsDigit)) {
    uint32_t number = 0;
    for (const char16_t digit : word) number = number * 10 + (digit - u'0');
    tokens.push_back({ToFormulaValue(static_cast<int32_t>(number))});
    return;
  }
  if (IsLetter(word[0]) && std::ranges::all_of(word, IsLetterOrDigit)) {
    tokens.push_back({{TokenType::Object, 0}, Pellix::Text::ToUtf8(word)});
    return;
  }
  const int delimiter = FindDelimiter(word);
  if (delimiter == kNoDelimiter) return;
  if (delimiter == kBlank) Refuse(word);
  auto type = static_cast<OperatorType>(delimiter);
  if (tokens.empty() || IsBeforeSign(tokens.back())) {
    if (word == u"+") type = OperatorType::Plus;
    if (word == u"-") type = OperatorType::Minus;
  }
  tokens.push_back({ToFormulaValue(type)});
}

}  // namespace

std::vector<Token> Tokenize(std::string_view formula) {
  const std::u16string text = Pellix::Text::ToUtf16(formula);
  std::u16string_view rest = text;
  std::vector<Token> tokens;
  for (int i = 0; i <= kMaxTokens; i++) {
    if (rest.empty()) return tokens;
    const size_t length = MeasureWord(rest);
    AddToken(rest.substr(0, length), tokens);
    rest.remove_prefix(length);
  }
  throw FatalException("Expression is too long or broken: " + std::string(formula));
}

}  // namespace Portway
