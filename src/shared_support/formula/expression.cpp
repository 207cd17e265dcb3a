#include "shared_support/formula/expression.h"

#include <algorithm>

#include "core/utils/string_utils.h"
#include "platform/format.h"
#include "shared_support/formula/formula_exceptions.h"

namespace Portway {

using Pellix::Format;
using Action = FormulaProgram::Action;

namespace {

/// What an operator gives that does not take its operands.
constexpr FormulaValue kNothing{TokenType::Unknown, 0};

constexpr FormulaValue ToNumber(uint32_t number) {
  return ToFormulaValue(static_cast<int32_t>(number));
}

bool IsText(FormulaValue value) {
  return value.Type != TokenType::Integer && value.Type != TokenType::Boolean;
}

FormulaValue ApplyToNumber(OperatorType op, uint32_t number) {
  switch (op) {
    case OperatorType::Plus:
      return ToNumber(number);
    case OperatorType::Minus:
      return ToNumber(0 - number);
    case OperatorType::Increment:
      return ToNumber(number + 1);
    case OperatorType::Decrement:
      return ToNumber(number - 1);
    default:
      return kNothing;
  }
}

FormulaValue Divide(OperatorType op, int32_t left, int32_t right) {
  const bool is_division = op == OperatorType::Division;
  if (right == 0) {
    throw InvalidExpressionException(
        Format("Error parsing expression: {0},{1},0", left, GetOperator(op).Symbol));
  }
  // The smallest number has no positive counterpart, and the processor traps.
  if (right == -1) return ToNumber(is_division ? 0 - static_cast<uint32_t>(left) : 0);
  return ToFormulaValue(is_division ? left / right : left % right);
}

FormulaValue ApplyToNumbers(OperatorType op, int32_t left, int32_t right) {
  const auto a = static_cast<uint32_t>(left);
  const auto b = static_cast<uint32_t>(right);
  switch (op) {
    case OperatorType::Multiplication:
      return ToNumber(a * b);
    case OperatorType::Addition:
      return ToNumber(a + b);
    case OperatorType::Subtraction:
      return ToNumber(a - b);
    case OperatorType::Division:
    case OperatorType::Remainder:
      return Divide(op, left, right);
    case OperatorType::Gt:
      return ToFormulaValue(left > right);
    case OperatorType::Lt:
      return ToFormulaValue(left < right);
    case OperatorType::Ge:
      return ToFormulaValue(left >= right);
    case OperatorType::Le:
      return ToFormulaValue(left <= right);
    default:
      return kNothing;
  }
}

FormulaValue ApplyToTruths(OperatorType op, bool left, bool right) {
  if (op == OperatorType::And) return ToFormulaValue(left && right);
  if (op == OperatorType::Or) return ToFormulaValue(left || right);
  return kNothing;
}

bool Takes(const FormulaMethod& method, std::span<const FormulaValue> arguments) {
  return std::ranges::equal(method.Parameters, arguments, {}, {}, &FormulaValue::Type);
}

}  // namespace

FormulaValue Expression::Evaluate() {
  FormulaValue values[FormulaProgram::PLACES];
  std::ranges::copy(program_.Constants, values + FormulaProgram::CONSTANTS);
  FormulaValue* result = values;
  for (const FormulaProgram::Step& step : program_.Steps) *result++ = Run(step, values);
  return values[program_.Result];
}

FormulaValue Expression::Run(const FormulaProgram::Step& step, const FormulaValue* values) {
  switch (step.What) {
    case Action::Read:
      return Read(program_.Names[step.Left]);
    case Action::Call:
      return Call(program_.Calls[step.Left], values);
    case Action::ApplyUnary:
      return ApplyUnary(step.Operator, values[step.Left]);
    case Action::ApplyBinary:
      return ApplyBinary(step.Operator, values[step.Left], values[step.Right]);
    case Action::MissOperand:
      break;
  }
  throw InvalidExpressionException(
      Format("An operand is missing for {0}", GetOperator(step.Operator).Symbol));
}

FormulaValue Expression::Read(FormulaProgram::Name& name) const {
  if (!name.Variable) name.Variable = &FindVariable(name.Text);
  const FormulaValue value = name.Variable->GetValue();
  if (value.Type != TokenType::Unknown) return value;
  throw InvalidExpressionException(Format("Invalid function type '{0}'", name.Text));
}

const FormulaVariable& Expression::FindVariable(const std::string& name) const {
  const FormulaVariable* variable = context_;
  // The context's own names stand for objects and further names, never for values.
  bool is_value = false;
  for (const std::string& part : Pellix::StringUtils::StringToList(name, ".")) {
    is_value = variable != context_;
    variable = variable->Find(part);
    if (!variable) break;
  }
  if (variable && is_value) return *variable;
  throw InvalidExpressionException(Format("Expression '{0}' is incorrect", name));
}

FormulaValue Expression::Call(FormulaProgram::Call& call, const FormulaValue* values) const {
  FormulaValue arguments[FormulaProgram::CONSTANTS];
  for (size_t i = 0; i < call.Arguments.size(); i++) arguments[i] = values[call.Arguments[i]];
  const std::span<const FormulaValue> given(arguments, call.Arguments.size());

  if (!call.Variable) call.Variable = &FindObject(call.Function);
  // By now the variable may stand for an object of another class, or for none.
  const FormulaMethod* methods = call.Variable->GetMethods().data();
  if (!methods || methods != call.Methods || !Takes(*call.Method, given)) {
    call.Method = &FindMethod(*call.Variable, call.Function, given);
    call.Methods = methods;
  }
  return call.Method->Run(call.Variable->GetObject(), arguments);
}

const FormulaVariable& Expression::FindObject(const std::string& function) const {
  const size_t dot = function.find('.');
  if (dot == std::string::npos) {
    throw InvalidExpressionException(Format("Function name '{0}' is invalid", function));
  }
  const std::string name = function.substr(0, dot);
  if (const FormulaVariable* variable = context_->Find(name)) return *variable;
  throw ContextInformationMissingException("Context does not have an entry for: " + name);
}

const FormulaMethod& Expression::FindMethod(const FormulaVariable& variable,
                                            const std::string& function,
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

FormulaValue Expression::ApplyUnary(OperatorType op, FormulaValue operand) const {
  if (IsText(operand)) {
    throw InvalidExpressionException(
        Format("Incorrect token type for {0}:{1}:{2}", op, operand.Type, ToText(operand)));
  }
  if (operand.Type == TokenType::Integer) {
    const FormulaValue result = ApplyToNumber(op, static_cast<uint32_t>(operand.Number));
    if (result.Type != TokenType::Unknown) return result;
  } else if (op == OperatorType::Not) {
    return ToFormulaValue(operand.Number == 0);
  }
  throw InvalidExpressionException(Format("Incorrect token type for {0}:{1}", op, operand.Type));
}

FormulaValue Expression::ApplyBinary(OperatorType op, FormulaValue left, FormulaValue right) const {
  FormulaValue result = kNothing;
  if (op == OperatorType::Eq || op == OperatorType::Ne) {
    result = ToFormulaValue(AreEqual(left, right) == (op == OperatorType::Eq));
  } else if (left.Type == TokenType::Integer && right.Type == TokenType::Integer) {
    result = ApplyToNumbers(op, left.Number, right.Number);
  } else if (left.Type == TokenType::Boolean && right.Type == TokenType::Boolean) {
    result = ApplyToTruths(op, left.Number != 0, right.Number != 0);
  }
  if (result.Type != TokenType::Unknown) return result;
  throw InvalidExpressionException(Format("Incorrect token types for {0}:{1},{2}:{3},{4}", op,
                                          left.Type, right.Type, ToText(left), ToText(right)));
}

bool Expression::AreEqual(FormulaValue left, FormulaValue right) const {
  if (IsText(left) && IsText(right)) return ToText(left) == ToText(right);
  return left.Type == right.Type && left.Number == right.Number;
}

std::string Expression::ToText(FormulaValue value) const {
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

}  // namespace Portway
