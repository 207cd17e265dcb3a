/*
 * Runs formulas from text to outcome and compares results, calls and error texts with the expected
 * ones. A fixed table covers the rules one by one, while a random writer covers combinations,
 * calculating each formula as it writes it. The evaluator tests build their own context and keep
 * one evaluator while values, objects and formulas change.
 */
#include <gtest/gtest.h>

#include <random>

#include "shared_support/formula/evaluator.h"
#include "shared_support/formula/tokenizer.h"
#include "testing/allocation_counter.h"
#include "testing/error_of.h"
#include "testing/formula_check.h"

namespace Portway {
namespace {

using Pellix::ErrorOf;

// An outcome shows the calls made, then the result or the error. Numbers wrap at 32 bits, so
// 4294967297 is read as 1. A unary operator takes the very next term, so the first "!" of "!!true"
// gets the second as its operand. The hash of "*q" is 42 * 17 + 113 = 827, the same as for "->",
// which makes "it.half*q(4)" a call.
TEST(Formulas, ReturnAResultOrReportAnError) {
  const struct {
    const char* formula;
    const char* outcome;
  } cases[] = {
      {"1+2*3", "Integer 7"},
      {"(1+2)*3", "Integer 9"},
      {"10-3+2", "Integer 9"},
      {"-(-5)", "Integer 5"},
      {"-7/2", "Integer -3"},
      {"7%-3", "Integer 1"},
      {"2147483647+1", "Integer -2147483648"},
      {"c.least / -1 + c.least % -1", "Integer -2147483648"},
      {"4294967297", "Integer 1"},
      {"1/0", "Error parsing expression: 1,/,0"},
      {"3 4", "Integer 3"},
      {"true && 1<2 || false", "Boolean 1"},
      {"1==true", "Boolean 0"},
      {"1<2<3", "Incorrect token types for Lt:Boolean,Integer:True,3"},
      {"!!true", "Incorrect token type for Not:OperatorUnary:!"},
      {"-true", "Incorrect token type for Minus:Boolean"},
      {"true && 1", "Incorrect token types for And:Boolean,Integer:True,1"},
      {"1.5", "Incorrect token types for Dereference:Integer,Integer:1,5"},
      // Names.
      {"c.two * c.d.big", "Integer 1998"},
      {"c.nope", "Expression 'c.nope' is incorrect"},
      {"nope.x", "Expression 'nope.x' is incorrect"},
      {"x", "Expression 'x' is incorrect"},
      {"c.d", "Invalid function type 'c.d'"},
      // Calls are made before all calculations in the same parentheses.
      {"it.size->() + it.half->(c.two * 4)", "size() half(8) Integer 11"},
      {"1/0 + it.size->()", "size() Error parsing expression: 1,/,0"},
      {"true || it.hot->()", "hot() Boolean 1"},
      {"it.half->(1==1, 8)", "count(True,8) Integer 8"},
      {"it.half->((1, 2))", "Method 'it.half' is not defined"},
      {"it.half->(c.two)", "Method 'it.half' cannot take 'c.two'"},
      {"it.fail->() + 1/0", "fail() It failed"},
      {"f->()", "Function name 'f' is invalid"},
      {"nope.f->()", "Context does not have an entry for: nope"},
      {"none.f->()", "Parameter 'none' is not defined"},
      {"c.f->()", "Method 'c.f' is not defined"},
      // Pairs of characters that have the hash of an operator.
      {"it.half*q(4)", "half(4) Integer 2"},
      {"9%7", "An operand is missing for &&"},
      // Formulas without a result, and invalid ones.
      {"", "The formula is empty"},
      {" \n", "The formula is empty"},
      {"()", "ParametersList 0"},
      {"1,2", "ParametersList 0"},
      {"(1+2", "Parenthesis 0"},
      {"1+2)", "An operand is missing for +"},
      {"2+", "An operand is missing for +"},
      {"a_b", "No formula may contain 'a_b'"},
      {"1+\u2603", "No formula may contain '+\u2603'"},
  };
  FormulaCheck check;
  for (const auto& c : cases) {
    EXPECT_EQ(check.Run(c.formula), c.outcome) << c.formula;
    // A program keeps the variables and methods that its first run finds; the outcome must not
    // depend on that.
    EXPECT_EQ(check.Run(c.formula), c.outcome) << c.formula << ", once more";
  }
}

TEST(Formulas, CanBeCheckedForErrorsWithoutAContext) {
  const auto check = [](const char* formula) {
    return ErrorOf([&] { Expression(formula, nullptr).Evaluate(); });
  };
  EXPECT_EQ(check("c.two * it.half->(c.two + 1, true) / -c.d.big"), "");
  EXPECT_EQ(check("c.two * it.size->() +"), "An operand is missing for +");
  // Both operands of the division are constants, so it fails although `c.two` has no value here.
  EXPECT_EQ(check("c.two + 1/0"), "Error parsing expression: 1,/,0");
}

/// Writes a random formula and calculates its result.
class Author {
 public:
  explicit Author(uint32_t seed) : random_(seed) {}

  // Calculates in unsigned numbers, where overflow wraps around as it does in formulas; signed
  // overflow would be undefined.
  uint32_t WriteSum(int depth) {
    uint32_t sum = WriteProduct(depth);
    while (GetRandom(3) == 0) {
      const bool is_minus = GetRandom(2) == 0;
      // The blank after the minus keeps it apart from a following "-(", since "--" would be read
      // as one operator.
      Text += is_minus ? " - " : "+";
      const uint32_t product = WriteProduct(depth);
      sum += is_minus ? 0 - product : product;
    }
    return sum;
  }

  std::string Text{};

 private:
  uint32_t GetRandom(uint32_t count) { return static_cast<uint32_t>(random_()) % count; }

  uint32_t WriteProduct(int depth) {
    uint32_t product = WriteOperand(depth);
    while (GetRandom(3) == 0) {
      const uint32_t kind = GetRandom(3);
      // "%7" would be read as "&&", as 37 * 17 + 55 and 38 * 17 + 38 are both 684; "%1" gives 678,
      // which is no operator.
      Text += kind == 0 ? "*" : kind == 1 ? "/7" : "%1000";
      if (kind == 0) {
        product *= WriteOperand(depth);
      } else {
        // Unlike sums and products, quotients and remainders depend on the sign: 4294967288 stands
        // for -8, and -8 / 7 is -1, not 613566755.
        const auto number = static_cast<int32_t>(product);
        product = static_cast<uint32_t>(kind == 1 ? number / 7 : number % 1000);
      }
    }
    return product;
  }

  uint32_t WriteOperand(int depth) {
    // At depth 0 only numbers and names are left, which ends the recursion.
    const uint32_t kind = depth == 0 ? GetRandom(2) : GetRandom(5);
    if (kind == 0) {
      // Without the shift, nearly all numbers would have nine or ten digits. Those from 2147483648
      // on are read as negative: 4294967295 is -1.
      const auto number = static_cast<uint32_t>(random_() >> GetRandom(32));
      Text += std::to_string(number);
      return number;
    }
    if (kind == 1) {
      Text += "c.d.big";
      return 999;
    }
    // A lone name as an argument is passed as a name, which the method refuses, as in
    // "it.half->(c.two)". Adding it to 0 makes it a number.
    Text += kind == 2 ? "(" : kind == 3 ? "-(" : "it.half->(0+";
    const uint32_t sum = WriteSum(depth - 1);
    Text += ")";
    if (kind == 2) return sum;
    return kind == 3 ? 0 - sum : static_cast<uint32_t>(static_cast<int32_t>(sum) / 2);
  }

  std::mt19937 random_;
};

TEST(Formulas, AgreeWithAReferenceForRandomTerms) {
  FormulaCheck check;
  for (uint32_t seed = 0; seed < 20'000; seed++) {
    Author author(seed);
    const auto meant = static_cast<int32_t>(author.WriteSum(3));
    // Each word has at least one character, so a text of at most 250 characters cannot exceed the
    // limit on words.
    if (author.Text.size() > kMaxTokens) continue;
    const std::string outcome = check.Run(author.Text);
    // Calls of `half` precede the result in the outcome, so only its end is compared.
    EXPECT_TRUE(outcome.ends_with("Integer " + std::to_string(meant))) << author.Text << outcome;
  }
}

struct Fighter {
  int32_t GetLevel() const { return Level; }
  // A formula that calls this starts another evaluation before its own has ended. `Formulas` must
  // be set by then.
  int32_t GetOwnPower() const { return Formulas->EvaluateInt(PowerFormula); }
  static std::span<const FormulaMethod> GetFormulaMethods() {
    static constexpr FormulaMethod kMethods[] = {
        FormulaMethod::Of<&Fighter::GetLevel>("getLevel"),
        FormulaMethod::Of<&Fighter::GetOwnPower>("getOwnPower"),
    };
    return kMethods;
  }

  int32_t Level = 1;
  Evaluator* Formulas = nullptr;
  std::string PowerFormula{};
};

TEST(Evaluator, ReadsTheCurrentValuesOfTheContext) {
  FormulaVariable context;
  FormulaVariable& base = context["const"]["base"];
  FormulaVariable& fighter = context["fighter"];
  Evaluator evaluator(context);
  const std::string formula = "const.base * fighter.getLevel->()";
  const auto evaluate = [&] { return evaluator.EvaluateInt(formula); };
  EXPECT_EQ(ErrorOf(evaluate), "Parameter 'fighter' is not defined");

  const Fighter weak{.Level = 2};
  const Fighter strong{.Level = 5};
  base = 10;
  fighter = &weak;
  EXPECT_EQ(evaluate(), 20);
  fighter = &strong;
  base = 100;
  // The formula has run before, so neither new values nor another object may cost an allocation.
  const Pellix::AllocationCounter allocations;
  EXPECT_EQ(evaluate(), 500);
  EXPECT_EQ(allocations.GetCount(), 0);
  // The cast lets the assignment deduce `T`, which a bare null pointer does not allow.
  fighter = static_cast<const Fighter*>(nullptr);
  EXPECT_EQ(ErrorOf(evaluate), "Parameter 'fighter' is not defined");
  fighter = &weak;
  evaluator.ResetExpressions();
  EXPECT_EQ(evaluate(), 200);
}

TEST(Evaluator, RefusesResultsOfAnotherType) {
  const FormulaVariable context;
  Evaluator evaluator(context);
  EXPECT_TRUE(evaluator.Evaluate("1 < 2"));
  EXPECT_EQ(ErrorOf([&] { evaluator.Evaluate("1"); }),
            "The result is of type Integer, not Boolean");
  EXPECT_EQ(ErrorOf([&] { evaluator.EvaluateInt("()"); }),
            "The result is of type ParametersList, not Integer");
}

TEST(Evaluator, AFormulaCanUseOtherFormulasButNotItself) {
  FormulaVariable context;
  Evaluator evaluator(context);
  Fighter fighter{.Level = 3, .Formulas = &evaluator, .PowerFormula = "fighter.getLevel->() * 7"};
  context["fighter"] = &fighter;
  // The inner formula gives 3 * 7 = 21, so the result is 1000 - 21 - 3 = 976.
  EXPECT_EQ(evaluator.EvaluateInt("1000 - fighter.getOwnPower->() - fighter.getLevel->()"), 976);
  // `getOwnPower` now evaluates the very formula that calls it, which must end in an error instead
  // of endless recursion.
  fighter.PowerFormula = "fighter.getOwnPower->() + 1";
  EXPECT_EQ(ErrorOf([&] { evaluator.EvaluateInt(fighter.PowerFormula); }),
            "The formula needs its own result");
}

TEST(Formulas, HaveALimitedLength) {
  const FormulaVariable context;
  Evaluator evaluator(context);
  const auto nest = [](size_t depth) {
    return std::string(depth, '(') + "5" + std::string(depth, ')');
  };
  // The 124 parentheses on each side, the 5 and the blank make 250 words, the most allowed; 125 on
  // each side and the 5 make 251.
  EXPECT_EQ(evaluator.EvaluateInt(nest(124) + " "), 5);
  EXPECT_EQ(ErrorOf([&] { evaluator.EvaluateInt(nest(125)); }),
            "Expression is too long or broken: " + nest(125));
}

}  // namespace
}  // namespace Portway
