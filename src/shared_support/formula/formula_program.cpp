#include "shared_support/formula/formula_program.h"

#include <cassert>
#include <iterator>

#include "platform/text/format.h"
#include "shared_support/formula/formula_exceptions.h"
#include "shared_support/formula/tokenizer.h"

namespace Portway {

namespace {

using Place = FormulaProgram::Place;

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
        if (program_.Fault.empty()) {
          program_.Fault = Pellix::Format("An operand is missing for {0}", GetOperator(op).Symbol);
        }
        continue;
      }
      const auto next = terms.begin() + static_cast<ptrdiff_t>(i) + 1;
      if (is_unary) {
        terms[i] = AddStep(op, PlaceOf(*next));
        terms.erase(next);
      } else {
        i--;
        terms[i] = Join(op, terms[i], *next);
        terms.erase(std::prev(next), std::next(next));
      }
    }
  }

  Term Join(OperatorType op, const Term& left, const Term& right) {
    const bool is_name = left.Value.Type == TokenType::Object;
    if (op == OperatorType::Call && is_name) {
      FormulaProgram::Call call{.Function = left.Name, .Arguments = {}};
      AddArguments(call.Arguments, right);
      program_.Calls.push_back(std::move(call));
      return AddStep(op, FormulaProgram::FIRST_CALL + program_.Calls.size() - 1);
    }
    if (op == OperatorType::Dereference) {
      if (is_name && right.Value.Type == TokenType::Object) {
        return {left.Value, left.Name + "." + right.Name};
      }
      return AddStep(op, UnreadPlaceOf(left), UnreadPlaceOf(right));
    }
    if (op == OperatorType::Comma) {
      Term list{{TokenType::ParametersList, 0}};
      AddArguments(list.Arguments, Read(left));
      AddArguments(list.Arguments, Read(right));
      return list;
    }
    const Place place = PlaceOf(left);
    return AddStep(op, place, PlaceOf(right));
  }

  /// Names in lists are read when the list is made.
  Term Read(const Term& term) {
    return term.Value.Type == TokenType::Object ? AddStep(OperatorType::Comma, PlaceOf(term))
                                                : term;
  }

  void AddArguments(std::vector<Place>& arguments, const Term& term) {
    if (term.Value.Type == TokenType::ParametersList) {
      arguments.insert(arguments.end(), term.Arguments.begin(), term.Arguments.end());
    } else {
      arguments.push_back(UnreadPlaceOf(term));
    }
  }

  /// Names are read each time that something looks there.
  Place PlaceOf(const Term& term) {
    if (term.Value.Type != TokenType::Object) return UnreadPlaceOf(term);
    return static_cast<Place>(FormulaProgram::FIRST_NAME + AddName(term));
  }

  /// Names stand for themselves.
  Place UnreadPlaceOf(const Term& term) {
    if (term.Value.Type == TokenType::Unknown) return static_cast<Place>(term.Value.Number);
    if (term.Value.Type != TokenType::Object) return AddConstant(term.Value);
    return AddConstant({TokenType::Object, static_cast<int32_t>(AddName(term))});
  }

  size_t AddName(const Term& term) {
    program_.Names.push_back({term.Name});
    return program_.Names.size() - 1;
  }

  Place AddConstant(FormulaValue constant) {
    program_.Constants.push_back(constant);
    return static_cast<Place>(FormulaProgram::FIRST_CONSTANT + program_.Constants.size() - 1);
  }

  Term AddStep(OperatorType op, size_t left, size_t right = 0) {
    const auto place = static_cast<int32_t>(program_.Steps.size());
    // Nothing is computed after a fault.
    if (program_.Fault.empty()) {
      program_.Steps.push_back({op, static_cast<Place>(left), static_cast<Place>(right)});
    }
    assert(program_.Steps.size() <= kMaxTokens);
    return {{TokenType::Unknown, place}};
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
