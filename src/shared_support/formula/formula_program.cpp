#include "shared_support/formula/formula_program.h"

#include <cassert>
#include <iterator>

#include "shared_support/formula/formula_exceptions.h"
#include "shared_support/formula/tokenizer.h"

namespace Portway {

namespace {

using Place = FormulaProgram::Place;
using Action = FormulaProgram::Action;

static_assert(FormulaProgram::CONSTANTS == kMaxTokens);

/// A token, or what has been made of some.
struct Term {
  /// Of type `Unknown` when only the running program knows it. Its number is the place then.
  FormulaValue Value;
  std::string Name{};              // Of an object.
  std::vector<Place> Arguments{};  // Of a list.
};
using Terms = std::vector<Term>;

/// Reduces a formula as the language evaluates it, group by group, and writes down what there is to
/// compute.
class Compiler {
 public:
  FormulaProgram Compile(Terms terms) {
    while (terms.size() > 1) ReduceInnermostGroup(terms);
    Read(terms[0]);
    program_.Result = PlaceOf(terms[0]);
    return std::move(program_);
  }

 private:
  /// The group ends at the first closing parenthesis and begins at the last opening one before it.
  /// If there is none, the first term is taken for it.
  void ReduceInnermostGroup(Terms& terms) {
    auto start = terms.begin();
    auto end = start;
    for (; end != terms.end() && !IsOperator(end->Value, OperatorType::CloseParen); ++end) {
      if (IsOperator(end->Value, OperatorType::OpenParen)) start = end;
    }
    if (end == terms.end()) {
      terms = {ReduceGroup(std::move(terms))};
      return;
    }
    const auto first = std::next(start);
    *start = ReduceGroup(start == end ? Terms() : Terms(first, end));
    terms.erase(first, std::next(end));
  }

  /// Terms that no operator joins to the first one are dropped.
  Term ReduceGroup(Terms terms) {
    if (terms.empty()) return {{TokenType::ParametersList, 0}};
    for (int group = 1; group <= kLastGroup; group++) ApplyOperators(terms, group);
    return std::move(terms[0]);
  }

  void ApplyOperators(Terms& terms, int group) {
    for (size_t i = 0; i < terms.size(); i++) {
      const FormulaValue value = terms[i].Value;
      const bool is_unary = value.Type == TokenType::OperatorUnary;
      if (!is_unary && value.Type != TokenType::OperatorBinary) continue;
      const auto op = static_cast<OperatorType>(value.Number);
      if (GetOperator(op).Group != group) continue;

      if (i + 1 == terms.size() || (!is_unary && i == 0)) {
        AddStep(Action::MissOperand, op);
        continue;
      }
      const auto next = terms.begin() + static_cast<ptrdiff_t>(i) + 1;
      if (is_unary) {
        terms[i] = ApplyUnary(op, *next);
        terms.erase(next);
      } else {
        i--;
        terms[i] = ApplyBinary(op, terms[i], *next);
        terms.erase(std::prev(next), std::next(next));
      }
    }
  }

  Term ApplyUnary(OperatorType op, Term& operand) {
    Read(operand);
    return AddStep(Action::ApplyUnary, op, PlaceOf(operand));
  }

  Term ApplyBinary(OperatorType op, Term& left, Term& right) {
    const bool is_name = left.Value.Type == TokenType::Object;
    if (op == OperatorType::Dereference) {
      if (is_name && right.Value.Type == TokenType::Object) {
        return {left.Value, left.Name + "." + right.Name};
      }
      return AddStep(Action::ApplyBinary, op, PlaceOf(left), PlaceOf(right));
    }
    if (op == OperatorType::Call && is_name) return Call(left, right);
    Read(left);
    Read(right);
    if (op != OperatorType::Comma) {
      return AddStep(Action::ApplyBinary, op, PlaceOf(left), PlaceOf(right));
    }
    Term list{{TokenType::ParametersList, 0}};
    AddArguments(list.Arguments, left);
    AddArguments(list.Arguments, right);
    return list;
  }

  Term Call(const Term& function, const Term& arguments) {
    FormulaProgram::Call& call = program_.Calls.emplace_back();
    call.Function = function.Name;
    AddArguments(call.Arguments, arguments);
    return AddStep(Action::Call, {}, program_.Calls.size() - 1);
  }

  void AddArguments(std::vector<Place>& arguments, const Term& term) {
    if (term.Value.Type == TokenType::ParametersList) {
      arguments.insert(arguments.end(), term.Arguments.begin(), term.Arguments.end());
    } else {
      arguments.push_back(PlaceOf(term));
    }
  }

  /// A name becomes the value that it has at this point of the program.
  void Read(Term& term) {
    if (term.Value.Type == TokenType::Object) term = AddStep(Action::Read, {}, AddName(term));
  }

  size_t AddName(const Term& term) {
    program_.Names.push_back({term.Name});
    return program_.Names.size() - 1;
  }

  size_t PlaceOf(const Term& term) {
    FormulaValue constant = term.Value;
    if (constant.Type == TokenType::Unknown) return static_cast<size_t>(constant.Number);
    if (constant.Type == TokenType::Object) constant.Number = static_cast<int32_t>(AddName(term));
    program_.Constants.push_back(constant);
    assert(program_.Constants.size() <= FormulaProgram::CONSTANTS);
    return FormulaProgram::CONSTANTS + program_.Constants.size() - 1;
  }

  Term AddStep(Action what, OperatorType op, size_t left = 0, size_t right = 0) {
    program_.Steps.push_back({what, op, static_cast<Place>(left), static_cast<Place>(right)});
    assert(program_.Steps.size() <= FormulaProgram::CONSTANTS);
    return {{TokenType::Unknown, static_cast<int32_t>(program_.Steps.size() - 1)}};
  }

  FormulaProgram program_;
};

}  // namespace

FormulaProgram CompileFormula(std::string_view formula) {
  Terms terms;
  for (Token& token : Tokenize(formula)) terms.push_back({token.Value, std::move(token.Name)});
  if (terms.empty()) throw InvalidExpressionException("The formula is empty");
  return Compiler().Compile(std::move(terms));
}

}  // namespace Portway
