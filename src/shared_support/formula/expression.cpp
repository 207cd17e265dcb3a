#include "shared_support/formula/expression.h"

#include <algorithm>
#include <span>

#include "platform/text/format.h"
#include "shared_support/formula/formula_exceptions.h"
#include "shared_support/formula/tokenizer.h"

namespace Portway {

using Pellix::Format;

namespace {

bool IsText(FormulaValue value) {
  return value.Type != TokenType::Integer && value.Type != TokenType::Boolean;
}

/// Calculations use 64 bits, so that nothing overflows. Their results wrap at 32 bits.
FormulaValue Wrap(int64_t number) { return ToFormulaValue(static_cast<int32_t>(number)); }

}  // namespace

/// One evaluation of a formula, group by group, as the backend does it.
class Expression::Evaluation {
 public:
  explicit Evaluation(Expression& expression)
      : expression_(expression), end_(std::ranges::copy(expression.tokens_, tokens_).out) {}

  FormulaValue Run() {
    while (end_ - tokens_ > 1) ReduceInnermostGroup();
    return Read(tokens_[0]);
  }

 private:
  /// The group ends at the first closing parenthesis and begins at the last opening one before it.
  /// Without an opening one, the first token counts as such; without a closing one, the group
  /// consists of all tokens.
  void ReduceInnermostGroup() {
    FormulaValue* open = tokens_;
    FormulaValue* close = tokens_;
    for (; close != end_ && !IsOperator(*close, OperatorType::CloseParen); ++close) {
      if (IsOperator(*close, OperatorType::OpenParen)) open = close;
    }
    if (close == end_) {
      tokens_[0] = ReduceGroup(tokens_, end_);
      end_ = tokens_ + 1;
    } else {
      *open = ReduceGroup(std::min(open + 1, close), close);
      end_ = std::copy(close + 1, end_, open + 1);
    }
  }

  /// Tokens that no operator joins to the first one are dropped.
  FormulaValue ReduceGroup(FormulaValue* begin, FormulaValue* end) {
    if (begin == end) return {TokenType::ParametersList, 0};
    for (int group = 1; group <= kLastGroup; group++) {
      for (FormulaValue* token = begin; token != end; ++token) {
        const bool is_unary = token->Type == TokenType::OperatorUnary;
        if (!is_unary && token->Type != TokenType::OperatorBinary) continue;
        const Operator& op = GetOperator(static_cast<OperatorType>(token->Number));
        if (op.Group != group) continue;

        FormulaValue* const next = token + 1;
        if (next == end || (!is_unary && token == begin)) {
          throw InvalidExpressionException(Format("An operand is missing for {0}", op.Symbol));
        }
        if (is_unary) {
          *token = Apply(op.Type, *next);
        } else {
          --token;
          *token = Apply(op.Type, *token, *next);
        }
        end = std::copy(next + 1, end, token + 1);
      }
    }
    return *begin;
  }

  FormulaValue Apply(OperatorType op, FormulaValue operand) {
    using enum OperatorType;
    operand = Read(operand);
    if (operand.Type == TokenType::Unknown) return operand;
    const int64_t number = operand.Number;
    if (operand.Type == TokenType::Integer) {
      if (op == Plus) return operand;
      if (op == Minus) return Wrap(-number);
      if (op == Increment) return Wrap(number + 1);
      if (op == Decrement) return Wrap(number - 1);
    }
    if (operand.Type == TokenType::Boolean && op == Not) return ToFormulaValue(number == 0);
    std::string message = Format("Incorrect token type for {0}:{1}", op, operand.Type);
    if (IsText(operand)) message += ":" + ToText(operand);
    throw InvalidExpressionException(message);
  }

  FormulaValue Apply(OperatorType op, FormulaValue left, FormulaValue right) {
    using enum OperatorType;
    const bool is_name = left.Type == TokenType::Object;
    if (op == Call && is_name) return CallMethod(left, right);
    if (op == Dereference) {
      if (!is_name || right.Type != TokenType::Object) Refuse(op, left, right);
      return {TokenType::Object, expression_.Join(left.Number, right.Number)};
    }
    left = Read(left);
    right = Read(right);
    if (op == Comma) return MakeList(left, right);
    if (left.Type == TokenType::Unknown) return left;
    if (right.Type == TokenType::Unknown) return right;
    if (op == Eq) return ToFormulaValue(AreEqual(left, right));
    if (op == Ne) return ToFormulaValue(!AreEqual(left, right));
    if (left.Type != right.Type || IsText(left)) Refuse(op, left, right);
    const int64_t a = left.Number;
    const int64_t b = right.Number;
    if (left.Type == TokenType::Boolean) {
      if (op == And) return ToFormulaValue(a != 0 && b != 0);
      if (op == Or) return ToFormulaValue(a != 0 || b != 0);
      Refuse(op, left, right);
    }
    if ((op == Division || op == Remainder) && b == 0) {
      throw InvalidExpressionException(
          Format("Error parsing expression: {0},{1},0", a, GetOperator(op).Symbol));
    }
    switch (op) {
      case Multiplication:
        return Wrap(a * b);
      case Addition:
        return Wrap(a + b);
      case Subtraction:
        return Wrap(a - b);
      case Division:
        return Wrap(a / b);
      case Remainder:
        return Wrap(a % b);
      case Gt:
        return ToFormulaValue(a > b);
      case Lt:
        return ToFormulaValue(a < b);
      case Ge:
        return ToFormulaValue(a >= b);
      case Le:
        return ToFormulaValue(a <= b);
      default:
        Refuse(op, left, right);
    }
  }

  /// The value of a name; any other token is its own value.
  FormulaValue Read(FormulaValue token) {
    if (token.Type != TokenType::Object) return token;
    if (!expression_.context_) return {TokenType::Unknown, 0};
    Name& name = NameOf(token);
    if (!name.Variable) name.Variable = &expression_.context_->Resolve(name.Text);
    const FormulaValue value = name.Variable->GetValue();
    if (value.Type != TokenType::Unknown) return value;
    throw InvalidExpressionException(Format("Invalid function type '{0}'", name.Text));
  }

  bool AreEqual(FormulaValue left, FormulaValue right) {
    if (IsText(left) && IsText(right)) return ToText(left) == ToText(right);
    return left.Type == right.Type && left.Number == right.Number;
  }

  /// The number of a list is its index in `lists_`, counted from 1. 0 is the empty list.
  FormulaValue MakeList(FormulaValue left, FormulaValue right) {
    std::vector<FormulaValue> list;
    for (const FormulaValue& side : {left, right}) {
      const std::span<const FormulaValue> arguments = GetArguments(side);
      list.insert(list.end(), arguments.begin(), arguments.end());
    }
    lists_.push_back(std::move(list));
    return {TokenType::ParametersList, static_cast<int32_t>(lists_.size())};
  }

  std::span<const FormulaValue> GetArguments(const FormulaValue& token) const {
    if (token.Type != TokenType::ParametersList) return {&token, 1};
    if (token.Number == 0) return {};
    return lists_[static_cast<size_t>(token.Number) - 1];
  }

  FormulaValue CallMethod(FormulaValue function, const FormulaValue& parameters) {
    if (!expression_.context_) return {TokenType::Unknown, 0};
    const std::string& name = NameOf(function).Text;
    const std::span<const FormulaValue> arguments = GetArguments(parameters);
    const FormulaVariable& variable = expression_.context_->ResolveObject(name);
    const size_t dot = name.find('.');
    if (variable.IsNothing()) {
      throw InvalidExpressionException(
          Format("Parameter '{0}' is not defined", name.substr(0, dot)));
    }
    // A single name in parentheses arrives here without its value.
    const auto text = std::ranges::find_if(arguments, IsText);
    if (text != arguments.end()) {
      throw InvalidExpressionException(
          Format("Method '{0}' cannot take '{1}'", name, ToText(*text)));
    }
    const std::string_view method_name = std::string_view(name).substr(dot + 1);
    for (const FormulaMethod& method : variable.GetMethods()) {
      if (method.Name == method_name &&
          std::ranges::equal(method.Parameters, arguments, {}, {}, &FormulaValue::Type)) {
        return method.Run(variable.GetObject(), arguments.data());
      }
    }
    throw InvalidExpressionException(Format("Method '{0}' is not defined", name));
  }

  [[noreturn]] void Refuse(OperatorType op, FormulaValue left, FormulaValue right) {
    throw InvalidExpressionException(Format("Incorrect token types for {0}:{1},{2}:{3},{4}", op,
                                            left.Type, right.Type, ToText(left), ToText(right)));
  }

  std::string ToText(FormulaValue value) {
    switch (value.Type) {
      case TokenType::Integer:
        return Format("{0}", value.Number);
      case TokenType::Boolean:
        return Format("{0}", value.Number != 0);
      case TokenType::Object:
        return NameOf(value).Text;
      case TokenType::OperatorUnary:
      case TokenType::OperatorBinary:
      case TokenType::Parenthesis:
        return std::string(GetOperator(static_cast<OperatorType>(value.Number)).Symbol);
      default:
        return "";
    }
  }

  Name& NameOf(FormulaValue token) { return expression_.names_[static_cast<size_t>(token.Number)]; }

  Expression& expression_;
  FormulaValue tokens_[kMaxTokens];
  FormulaValue* end_;
  std::vector<std::vector<FormulaValue>> lists_;
};

Expression::Expression(std::string_view formula, const FormulaVariable* context)
    : context_(context) {
  for (Token& token : Tokenize(formula)) {
    if (token.Value.Type == TokenType::Object) {
      token.Value.Number = static_cast<int32_t>(names_.size());
      names_.push_back({std::move(token.Name)});
    }
    tokens_.push_back(token.Value);
  }
  if (tokens_.empty()) throw InvalidExpressionException("The formula is empty");
}

FormulaValue Expression::Evaluate() { return Evaluation(*this).Run(); }

int32_t Expression::Join(int32_t left, int32_t right) {
  const auto found = std::ranges::find_if(
      names_, [&](const Name& name) { return name.Left == left && name.Right == right; });
  const auto index = static_cast<int32_t>(found - names_.begin());
  if (found == names_.end()) {
    const auto get_text = [&](int32_t i) { return names_[static_cast<size_t>(i)].Text; };
    names_.push_back({get_text(left) + "." + get_text(right), left, right});
  }
  return index;
}

}  // namespace Portway
