#include "shared_support/formula/expression.h"

#include <algorithm>

#include "platform/text/format.h"
#include "shared_support/formula/formula_exceptions.h"
#include "shared_support/formula/tokenizer.h"

namespace Portway {

using Pellix::Format;

namespace {

bool IsText(FormulaValue value) {
  return value.Type != TokenType::Integer && value.Type != TokenType::Boolean;
}

FormulaValue ToResult(uint32_t number) { return ToFormulaValue(static_cast<int32_t>(number)); }
FormulaValue ToResult(bool truth) { return ToFormulaValue(truth); }

[[noreturn]] void RefuseZero(int32_t dividend, std::string_view symbol) {
  throw InvalidExpressionException(Format("Error parsing expression: {0},{1},0", dividend, symbol));
}

// By -1, the smallest number would overflow, and the processor traps.

uint32_t Divide(int32_t a, int32_t b) {
  if (b == 0) RefuseZero(a, "/");
  return b == -1 ? 0 - static_cast<uint32_t>(a) : static_cast<uint32_t>(a / b);
}

uint32_t GetRemainder(int32_t a, int32_t b) {
  if (b == 0) RefuseZero(a, "%");
  return b == -1 ? 0 : static_cast<uint32_t>(a % b);
}

bool Takes(const FormulaMethod& method, std::span<const FormulaValue> arguments) {
  return std::ranges::equal(method.Parameters, arguments, {}, {}, &FormulaValue::Type);
}

/// One run of a formula.
class Runner {
 public:
  Runner(FormulaProgram& program, const FormulaVariable& context)
      : program_(program), context_(context) {}

  FormulaValue Run() {
    FormulaValue* result = results_;
    for (const FormulaProgram::Step& step : program_.Steps) *result++ = Apply(step);
    if (!program_.Fault.empty()) throw InvalidExpressionException(program_.Fault);
    return Get(program_.Result);
  }

 private:
  FormulaValue Get(FormulaProgram::Place place) {
    if (place < FormulaProgram::FIRST_CONSTANT) return results_[place];
    if (place < FormulaProgram::FIRST_NAME) {
      return program_.Constants[place - FormulaProgram::FIRST_CONSTANT];
    }
    return Read(program_.Names[place - FormulaProgram::FIRST_NAME]);
  }

  FormulaValue Read(FormulaProgram::Name& name) const {
    if (!name.Variable) name.Variable = &context_.Resolve(name.Text);
    const FormulaValue value = name.Variable->GetValue();
    if (value.Type == TokenType::Unknown) {
      throw InvalidExpressionException(Format("Invalid function type '{0}'", name.Text));
    }
    return value;
  }

  FormulaValue Apply(const FormulaProgram::Step& step) {
    using enum OperatorType;
    using enum TokenType;
    // Numbers wrap, which only those without a sign may do.
    switch (step.Operator) {
      case Plus:
        return Unary(step, Integer, [](uint32_t a) { return a; });
      case Minus:
        return Unary(step, Integer, [](uint32_t a) { return 0 - a; });
      case Increment:
        return Unary(step, Integer, [](uint32_t a) { return a + 1; });
      case Decrement:
        return Unary(step, Integer, [](uint32_t a) { return a - 1; });
      case Multiplication:
        return Binary(step, Integer, [](uint32_t a, uint32_t b) { return a * b; });
      case Addition:
        return Binary(step, Integer, [](uint32_t a, uint32_t b) { return a + b; });
      case Subtraction:
        return Binary(step, Integer, [](uint32_t a, uint32_t b) { return a - b; });
      case Division:
        return Binary(step, Integer, Divide);
      case Remainder:
        return Binary(step, Integer, GetRemainder);
      case Gt:
        return Binary(step, Integer, [](int32_t a, int32_t b) { return a > b; });
      case Lt:
        return Binary(step, Integer, [](int32_t a, int32_t b) { return a < b; });
      case Ge:
        return Binary(step, Integer, [](int32_t a, int32_t b) { return a >= b; });
      case Le:
        return Binary(step, Integer, [](int32_t a, int32_t b) { return a <= b; });
      case Not:
        return Unary(step, Boolean, [](bool a) { return !a; });
      case And:
        return Binary(step, Boolean, [](bool a, bool b) { return a && b; });
      case Or:
        return Binary(step, Boolean, [](bool a, bool b) { return a || b; });
      case Eq:
        return ToFormulaValue(HasEqualOperands(step));
      case Ne:
        return ToFormulaValue(!HasEqualOperands(step));
      case Comma:
        return Get(step.Left);
      case Call:
        if (step.Left >= FormulaProgram::FIRST_CALL) {
          return CallMethod(program_.Calls[step.Left - FormulaProgram::FIRST_CALL]);
        }
        [[fallthrough]];
      default:
        Refuse(step.Operator, Get(step.Left), Get(step.Right));
    }
  }

  FormulaValue Unary(const FormulaProgram::Step& step, TokenType type, auto&& function) {
    const FormulaValue operand = Get(step.Left);
    if (operand.Type != type) Refuse(step.Operator, operand);
    return ToResult(function(operand.Number));
  }

  FormulaValue Binary(const FormulaProgram::Step& step, TokenType type, auto&& function) {
    const FormulaValue left = Get(step.Left);
    const FormulaValue right = Get(step.Right);
    if (left.Type != type || right.Type != type) Refuse(step.Operator, left, right);
    return ToResult(function(left.Number, right.Number));
  }

  bool HasEqualOperands(const FormulaProgram::Step& step) {
    const FormulaValue left = Get(step.Left);
    const FormulaValue right = Get(step.Right);
    if (IsText(left) && IsText(right)) return ToText(left) == ToText(right);
    return left.Type == right.Type && left.Number == right.Number;
  }

  FormulaValue CallMethod(FormulaProgram::Call& call) {
    FormulaValue arguments[kMaxTokens];
    for (size_t i = 0; i < call.Arguments.size(); i++) arguments[i] = Get(call.Arguments[i]);
    const std::span<const FormulaValue> given(arguments, call.Arguments.size());

    if (!call.Variable) call.Variable = &context_.ResolveObject(call.Function);
    // By now the variable may stand for an object of another class, or for none.
    const FormulaMethod* methods = call.Variable->GetMethods().data();
    if (!methods || methods != call.Methods || !Takes(*call.Method, given)) {
      call.Method = &FindMethod(*call.Variable, call.Function, given);
      call.Methods = methods;
    }
    return call.Method->Run(call.Variable->GetObject(), arguments);
  }

  const FormulaMethod& FindMethod(const FormulaVariable& variable, const std::string& function,
                                  std::span<const FormulaValue> arguments) const {
    const size_t dot = function.find('.');
    if (variable.IsNothing()) {
      throw InvalidExpressionException(
          Format("Parameter '{0}' is not defined", function.substr(0, dot)));
    }
    // A lone name in parentheses arrives here unread.
    const auto text = std::ranges::find_if(arguments, IsText);
    if (text != arguments.end()) {
      throw InvalidExpressionException(
          Format("Method '{0}' cannot take '{1}'", function, ToText(*text)));
    }
    for (const FormulaMethod& method : variable.GetMethods()) {
      if (method.Name == function.substr(dot + 1) && Takes(method, arguments)) return method;
    }
    throw InvalidExpressionException(Format("Method '{0}' is not defined", function));
  }

  [[noreturn]] void Refuse(OperatorType op, FormulaValue operand) const {
    std::string message = Format("Incorrect token type for {0}:{1}", op, operand.Type);
    if (IsText(operand)) message += ":" + ToText(operand);
    throw InvalidExpressionException(message);
  }

  [[noreturn]] void Refuse(OperatorType op, FormulaValue left, FormulaValue right) const {
    throw InvalidExpressionException(Format("Incorrect token types for {0}:{1},{2}:{3},{4}", op,
                                            left.Type, right.Type, ToText(left), ToText(right)));
  }

  std::string ToText(FormulaValue value) const {
    switch (value.Type) {
      case TokenType::Integer:
        return Format("{0}", value.Number);
      case TokenType::Boolean:
        return Format("{0}", value.Number != 0);
      case TokenType::Object:
        return program_.Names[static_cast<size_t>(value.Number)].Text;
      case TokenType::OperatorUnary:
      case TokenType::OperatorBinary:
      case TokenType::Parenthesis:
        return std::string(GetOperator(static_cast<OperatorType>(value.Number)).Symbol);
      default:
        return "";
    }
  }

  FormulaProgram& program_;
  const FormulaVariable& context_;
  FormulaValue results_[kMaxTokens];
};

}  // namespace

FormulaValue Expression::Evaluate() { return Runner(program_, *context_).Run(); }

}  // namespace Portway
