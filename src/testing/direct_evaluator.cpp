/*
 * Evaluates a formula directly on its list of tokens, without building a tree. `Scan` cuts the
 * text into tokens; `Evaluate` then keeps replacing the innermost parentheses by their result
 * until one token is left. Within such a group, `EvaluateSimple` applies the operators by
 * precedence, and names stay unresolved until an operator or the end needs their value from the
 * context. Integers wrap around at 32 bits, and formulas that cannot be evaluated end in an
 * exception.
 */
#include "testing/direct_evaluator.h"

#include <algorithm>
#include <map>

#include "platform/text/format.h"
#include "platform/text/text.h"
#include "player_model/rule_exception.h"
#include "shared_support/formula/formula_exceptions.h"

namespace Portway {

using Pellix::Format;
using Pellix::Text;
using Vantor::TarvoShared::FatalException;

namespace {

using enum OperatorType;

// Indexed by the value of `OperatorType`, so the order must follow that enum. Plus and minus occur
// twice, as sign and as binary operator.
const std::vector<std::string> kSymbols = {"+",  "-",  "++", "--", ".",  "*",  "/", "%",
                                           "+",  "-",  "&&", "||", "==", "!=", ">", "<",
                                           ">=", "<=", "!",  ",",  "->", "(",  ")"};
// The first group binds most tightly. `Dereference` precedes `Call` so that object and method are
// joined into one name before the call looks it up. `TypeOf` takes the group at index 2 for the
// unary operators, so a group added before it must change that index too.
const std::vector<std::vector<OperatorType>> kPrecedence = {
    {Dereference},
    {Call},
    {Not, Plus, Minus, Increment, Decrement},
    {Multiplication, Division, Remainder},
    {Subtraction, Addition},
    {Gt, Lt, Ge, Le},
    {Eq, Ne},
    {And},
    {Or},
    {Comma},
};
const std::u16string kBlanks = u" \n\r\t\f";

const std::string& SymbolOf(OperatorType op) { return kSymbols[static_cast<size_t>(op)]; }

TokenType TypeOf(OperatorType op) {
  if (op == OpenParen || op == CloseParen) return TokenType::Parenthesis;
  const auto& unary = kPrecedence[2];
  return std::ranges::find(unary, op) != unary.end() ? TokenType::OperatorUnary
                                                     : TokenType::OperatorBinary;
}

// A single character hashes to its own code, and a pair to 17 times the first plus the second:
// `&&` gives 38 * 17 + 38 = 684.
uint32_t HashOf(const std::u16string& text) {
  uint32_t hash = 0;
  for (const char16_t unit : text) hash = hash * 17 + unit;
  return hash;
}

std::map<uint32_t, OperatorType> MapOperators() {
  std::map<uint32_t, OperatorType> operators;
  for (const auto& group : kPrecedence) {
    // The signs share their symbols with `Addition` and `Subtraction`, whose later group
    // overwrites them here. `AddToken` therefore tells `+` and `-` apart before it uses this map.
    for (const OperatorType op : group) operators[HashOf(Text::ToUtf16(SymbolOf(op)))] = op;
  }
  // Parentheses have no precedence and are added by hand, with the character code as the hash.
  operators['('] = OpenParen;
  operators[')'] = CloseParen;
  return operators;
}
// Must stay below `kSymbols` and `kPrecedence`, since globals of a file are initialized in order
// and this one reads both.
const std::map<uint32_t, OperatorType> kOperatorsByHash = MapOperators();

[[noreturn]] void Refuse(const std::u16string& text) {
  throw InvalidExpressionException(Format("No formula may contain '{0}'", Text::ToUtf8(text)));
}

bool IsDelimiter(const std::u16string& text) {
  const uint32_t hash = HashOf(text);
  // One or two ASCII characters stay below the limit, with at most 127 * 17 + 127 = 2286. It also
  // means that the cast to `char16_t` below loses nothing.
  if (hash >= 4608) Refuse(text);
  return kOperatorsByHash.contains(hash) ||
         kBlanks.find(static_cast<char16_t>(hash)) != kBlanks.npos;
}

bool IsDigit(char16_t c) { return c >= '0' && c <= '9'; }
bool IsLetter(char16_t c) { return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); }

/// -1 for no number, 0 for a whole one, 1 for one with a point.
int IsNumber(const std::u16string& text) {
  // A lone point is the operator for members, not a number.
  if (text == u".") return -1;
  int points = 0;
  for (const char16_t c : text) {
    // A second point ends up in the other branch, so `1.2.3` is no number.
    if (c == '.' && points == 0) {
      points = 1;
    } else if (!IsDigit(c)) {
      return -1;
    }
  }
  return points;
}

}  // namespace

// Returns the end of the token that begins at `start`. A delimiter at `start` is a token itself;
// one found later ends the word before it. In `a>=10`, the ends are 1, 3 and 5. The text must not
// be empty, as `size - 1` would wrap around; `Scan` checks this first.
size_t DirectEvaluator::ScanToken(const std::u16string& text, size_t start) {
  const size_t size = text.size();
  if (start >= size - 1) return size;
  size_t position = start;
  for (; position < size - 1; position++) {
    // Pairs are tested before single characters, or `>=` would be cut into `>` and `=`.
    if (IsDelimiter(text.substr(position, 2))) return position == start ? start + 2 : position;
    if (IsDelimiter(text.substr(position, 1))) return position == start ? start + 1 : position;
  }
  // The last character has no partner for a pair and is tested alone.
  return IsDelimiter(text.substr(position, 1)) ? size - 1 : size;
}

void DirectEvaluator::AddToken(const std::u16string& text, size_t start, size_t end,
                               Tokens& tokens) {
  // A blank is a token of its own for `ScanToken`, so looking at the first character is enough.
  if (kBlanks.find(text[start]) != kBlanks.npos) return;
  const std::u16string word = text.substr(start, end - start);
  if (word == u"True" || word == u"true") return tokens.push_back({TokenType::Boolean, true});
  if (word == u"False" || word == u"false") return tokens.push_back({TokenType::Boolean, false});
  const int is_number = IsNumber(word);
  if (is_number == 1) {
    throw FatalException("Floats are not supported in formulas: " + Text::ToUtf8(text));
  }
  if (is_number == 0) {
    uint32_t number = 0;
    // Unsigned, so that long numbers wrap around without undefined behavior: 2147483648 becomes
    // -2147483648, and 4294967297 becomes 1.
    for (const char16_t digit : word) number = number * 10 + digit - '0';
    return tokens.push_back({TokenType::Integer, static_cast<int32_t>(number)});
  }
  // Names consist of ASCII letters and digits and begin with a letter. Points are not part of
  // them; `CalcBinary` joins the parts later.
  const bool is_name = IsLetter(word[0]) && std::ranges::all_of(word, [](char16_t c) {
                         return IsLetter(c) || IsDigit(c);
                       });
  if (is_name) return tokens.push_back({TokenType::Object, Text::ToUtf8(word)});
  // `a_b` hashes to 29746 and is refused by this call, while a lone `_` hashes to 95 and adds no
  // token.
  if (!IsDelimiter(word)) return;

  OperatorType op;
  const Token* last = tokens.empty() ? nullptr : &tokens.back();
  // Plus and minus are signs at the start, after a binary operator and after an opening
  // parenthesis: in `2*-3`, the minus follows `*`, so it is a sign.
  const bool is_unary = !last || last->Type == TokenType::OperatorBinary ||
                        (last->Type == TokenType::Parenthesis && last->Content == Value("("));
  if (word == u"+") {
    op = is_unary ? Plus : Addition;
  } else if (word == u"-") {
    op = is_unary ? Minus : Subtraction;
  } else {
    const auto found = kOperatorsByHash.find(HashOf(word));
    if (found == kOperatorsByHash.end()) Refuse(word);
    op = found->second;
  }
  tokens.push_back({TypeOf(op), SymbolOf(op), op});
}

DirectEvaluator::Tokens DirectEvaluator::Scan(const std::u16string& text,
                                              const std::string& formula) {
  Tokens tokens;
  size_t position = 0;
  // Each pass takes one piece, blanks included, and the end is noticed one pass later. So 250
  // pieces are accepted and 251 are not.
  for (int calls = 0; calls < 251; calls++) {
    if (position >= text.size()) return tokens;
    const size_t end = ScanToken(text, position);
    AddToken(text, position, end, tokens);
    position = end;
  }
  throw FatalException("Expression is too long or broken: " + formula);
}

FormulaValue DirectEvaluator::Evaluate(std::string_view formula) const {
  Tokens tokens = Scan(Text::ToUtf16(formula), std::string(formula));
  // Each round leaves fewer tokens or fewer parentheses, so the loop ends. `2*(3+4)` becomes `2*7`
  // and then `14`.
  while (tokens.size() > 1) {
    Tokens group;
    const auto [start, end] = FindInnermostExpression(tokens, group);
    Replace(tokens, start, end, EvaluateSimple(group));
  }
  if (tokens.empty()) throw InvalidExpressionException("The formula is empty");
  // A formula that is just a reference, such as `a.b`, meets no operator that would resolve it, so
  // this happens here.
  const Token result =
      tokens[0].Type == TokenType::Object ? ResolveReference(tokens[0]) : tokens[0];
  if (result.Type == TokenType::Integer) return ToFormulaValue(std::get<int32_t>(result.Content));
  if (result.Type == TokenType::Boolean) return ToFormulaValue(std::get<bool>(result.Content));
  // Other results, such as the empty parameter list of `()`, keep their type with the number 0, so
  // callers must look at the type.
  return {result.Type, 0};
}

// The first closing parenthesis ends an innermost group, which begins at the last opening one
// before it. `found` gets the tokens between them, while the returned range, whose end is
// exclusive, includes both parentheses, so that `Replace` removes them too. Without parentheses,
// the whole list is the group.
std::pair<size_t, size_t> DirectEvaluator::FindInnermostExpression(const Tokens& tokens,
                                                                   Tokens& found) {
  size_t open = 0;
  for (size_t i = 0; i < tokens.size(); i++) {
    if (tokens[i].Content == Value("(")) open = i;
    if (tokens[i].Content == Value(")")) {
      for (size_t inner = open + 1; inner < i; inner++) found.push_back(tokens[inner]);
      return {open, i + 1};
    }
  }
  found = tokens;
  return {0, tokens.size()};
}

void DirectEvaluator::Replace(Tokens& tokens, size_t start, size_t end, const Token& value) {
  tokens[start] = value;
  tokens.erase(tokens.begin() + static_cast<ptrdiff_t>(start) + 1,
               tokens.begin() + static_cast<ptrdiff_t>(end));
}

DirectEvaluator::Token DirectEvaluator::EvaluateSimple(Tokens tokens) const {
  // Empty parentheses are the arguments of a call without parameters.
  if (tokens.empty()) return {TokenType::ParametersList, ""};
  for (const auto& group : kPrecedence) {
    // Goes from left to right, so operators of equal precedence group to the left: `10-4-3`
    // becomes `6-3` and then `3`.
    for (size_t i = 0; i < tokens.size(); i++) {
      // A copy, since `Replace` overwrites the list while the token is in use.
      const Token token = tokens[i];
      const bool is_unary = token.Type == TokenType::OperatorUnary;
      const bool is_binary = token.Type == TokenType::OperatorBinary;
      if (!is_unary && !is_binary) continue;
      // The operator is read only after the type was checked, as other tokens carry no meaningful
      // one.
      if (std::ranges::find(group, token.Operator) == group.end()) continue;
      if (i + 1 >= tokens.size() || (is_binary && i == 0)) {
        throw InvalidExpressionException("An operand is missing for " + SymbolOf(token.Operator));
      }
      if (is_unary) {
        // The operand must be a value by now: in `!!a`, the first `!` meets the second one and is
        // refused.
        Replace(tokens, i, i + 2, CalcUnary(token.Operator, tokens[i + 1]));
      } else {
        Replace(tokens, i - 1, i + 2, CalcBinary(token.Operator, tokens[i - 1], tokens[i + 1]));
        // The result now stands at `i - 1`. Stepping back lets the loop go on with the token right
        // after it; `i` is at least 1 here, as a binary operator at 0 was refused above.
        i--;
      }
    }
  }
  return tokens[0];
}

DirectEvaluator::Token DirectEvaluator::CalcUnary(OperatorType op, Token operand) const {
  if (operand.Type == TokenType::Object) operand = ResolveReference(operand);
  if (operand.Type == TokenType::Integer) {
    // In 64 bits, negating -2147483648 cannot overflow; `Wrap` then turns it into -2147483648
    // again.
    const int64_t number = std::get<int32_t>(operand.Content);
    if (op == Plus) return operand;
    if (op == Minus) return Wrap(-number);
    // Yields the next number but leaves the variable in the context as it is.
    if (op == Increment) return Wrap(number + 1);
    if (op == Decrement) return Wrap(number - 1);
  } else if (operand.Type == TokenType::Boolean) {
    if (op == Not) return {TokenType::Boolean, !std::get<bool>(operand.Content)};
  } else {
    throw InvalidExpressionException(
        Format("Incorrect token type for {0}:{1}:{2}", op, operand.Type, ToText(operand.Content)));
  }
  throw InvalidExpressionException(Format("Incorrect token type for {0}:{1}", op, operand.Type));
}

DirectEvaluator::Token DirectEvaluator::CalcBinary(OperatorType op, Token left, Token right) const {
  // Joins two names into a longer one without looking it up, since only the full path leads to a
  // value.
  if (op == Dereference) {
    if (left.Type == TokenType::Object && right.Type == TokenType::Object) {
      return {TokenType::Object, ToText(left.Content) + "." + ToText(right.Content)};
    }
  } else {
    if (left.Type == TokenType::Object) {
      // The name of a function must reach the call unresolved, because it denotes no value.
      if (op == Call) return ResolveFunction(left, right);
      left = ResolveReference(left);
    }
    if (right.Type == TokenType::Object) right = ResolveReference(right);
  }
  if (op == Comma) {
    Token list{TokenType::ParametersList, ""};
    // Flattens both sides into one list in their order: `1,2,3` first gives the list of 1 and 2,
    // to which 3 is then added.
    for (const Token& side : {left, right}) {
      const Tokens parameters =
          side.Type == TokenType::ParametersList ? side.Parameters : Tokens{side};
      list.Parameters.insert(list.Parameters.end(), parameters.begin(), parameters.end());
    }
    return list;
  }
  // Compared before the types are checked, so values of different types, such as 1 and `true`, are
  // unequal rather than an error.
  if (op == Eq) return {TokenType::Boolean, left.Content == right.Content};
  if (op == Ne) return {TokenType::Boolean, left.Content != right.Content};
  if (left.Type == TokenType::Integer && right.Type == TokenType::Integer) {
    // 64 bits hold each product of two 32-bit numbers, and also -2147483648 / -1. Division
    // truncates toward zero: -7 / 2 is -3, and the remainder is -1.
    const int64_t a = std::get<int32_t>(left.Content);
    const int64_t b = std::get<int32_t>(right.Content);
    if ((op == Division || op == Remainder) && b == 0) {
      throw InvalidExpressionException(
          Format("Error parsing expression: {0},{1},{2}", a, SymbolOf(op), b));
    }
    if (op == Multiplication) return Wrap(a * b);
    if (op == Addition) return Wrap(a + b);
    if (op == Subtraction) return Wrap(a - b);
    if (op == Division) return Wrap(a / b);
    if (op == Remainder) return Wrap(a % b);
    if (op == Gt) return {TokenType::Boolean, a > b};
    if (op == Lt) return {TokenType::Boolean, a < b};
    if (op == Ge) return {TokenType::Boolean, a >= b};
    if (op == Le) return {TokenType::Boolean, a <= b};
  }
  if (left.Type == TokenType::Boolean && right.Type == TokenType::Boolean) {
    const bool a = std::get<bool>(left.Content);
    const bool b = std::get<bool>(right.Content);
    // Both sides were evaluated before, so there is no short circuit: an error on the right is
    // thrown even if the left side decides the result.
    if (op == And) return {TokenType::Boolean, a && b};
    if (op == Or) return {TokenType::Boolean, a || b};
  }
  throw InvalidExpressionException(Format("Incorrect token types for {0}:{1},{2}:{3},{4}", op,
                                          left.Type, right.Type, ToText(left.Content),
                                          ToText(right.Content)));
}

DirectEvaluator::Token DirectEvaluator::ResolveReference(const Token& operand) const {
  const std::string name = ToText(operand.Content);
  const FormulaVariable* current = context_;
  size_t start = 0;
  // Each point leads one level down, and the part after the last one names the variable itself.
  // `a.b.c` finds `a` in the context, `b` in it, and then `c`. A name without a point leaves
  // `start` at 0 and is refused.
  for (size_t dot = name.find('.'); dot != name.npos; dot = name.find('.', start)) {
    current = current->Find(name.substr(start, dot - start));
    if (!current) break;
    start = dot + 1;
  }
  const FormulaVariable* variable =
      current && start > 0 ? current->Find(name.substr(start)) : nullptr;
  if (!variable) throw InvalidExpressionException("Expression '" + name + "' is incorrect");
  return ToToken(variable->GetValue(), name);
}

DirectEvaluator::Token DirectEvaluator::ResolveFunction(const Token& function,
                                                        const Token& parameters) const {
  const std::string name = ToText(function.Content);
  const size_t dot = name.find('.');
  if (dot == name.npos) {
    throw InvalidExpressionException("Function name '" + name + "' is invalid");
  }
  const std::string object_name = name.substr(0, dot);
  // A single argument has met no comma and arrives as a plain token, so it is put into a list
  // here.
  const Tokens given =
      parameters.Type == TokenType::ParametersList ? parameters.Parameters : Tokens{parameters};

  const FormulaVariable* target = context_->Find(object_name);
  // An object missing from the context and one that is present but holds nothing give different
  // exceptions, so callers can tell them apart.
  if (!target) {
    throw ContextInformationMissingException("Context does not have an entry for: " + object_name);
  }
  if (target->IsNothing()) {
    throw InvalidExpressionException("Parameter '" + object_name + "' is not defined");
  }
  std::vector<FormulaValue> arguments;
  for (const Token& token : given) {
    if (token.Type == TokenType::Boolean) {
      arguments.push_back(ToFormulaValue(std::get<bool>(token.Content)));
    } else if (token.Type == TokenType::Integer) {
      arguments.push_back(ToFormulaValue(std::get<int32_t>(token.Content)));
    } else {
      throw InvalidExpressionException(
          Format("Method '{0}' cannot take '{1}'", name, ToText(token.Content)));
    }
  }
  for (const FormulaMethod& method : target->GetMethods()) {
    // Takes the first method whose name, number and types of parameters match exactly; nothing is
    // converted. `Run` gets just a pointer to the arguments, so their number must have been
    // checked here.
    bool fits = method.Name == name.substr(dot + 1) && method.Parameters.size() == arguments.size();
    for (size_t i = 0; fits && i < arguments.size(); i++) {
      fits = method.Parameters[i] == arguments[i].Type;
    }
    if (fits) return ToToken(method.Run(target->GetObject(), arguments.data()), name);
  }
  throw InvalidExpressionException("Method '" + name + "' is not defined");
}

// Methods and variables may yield integers and booleans; for booleans, a number other than 0 is
// true.
DirectEvaluator::Token DirectEvaluator::ToToken(FormulaValue value, const std::string& name) {
  if (value.Type == TokenType::Integer) return {value.Type, value.Number};
  if (value.Type == TokenType::Boolean) return {value.Type, value.Number != 0};
  throw InvalidExpressionException("Invalid function type '" + name + "'");
}

// Keeps the low 32 bits, so 2147483647 + 1 becomes -2147483648.
DirectEvaluator::Token DirectEvaluator::Wrap(int64_t number) {
  return {TokenType::Integer, static_cast<int32_t>(static_cast<uint32_t>(number))};
}

// Also recovers the names of objects and functions from their tokens, so text must come back
// unchanged.
std::string DirectEvaluator::ToText(const Value& value) {
  if (const auto* number = std::get_if<int32_t>(&value)) return Format("{0}", *number);
  if (const auto* truth = std::get_if<bool>(&value)) return Format("{0}", *truth);
  return std::get<std::string>(value);
}

}  // namespace Portway
