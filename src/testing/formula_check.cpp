#include "testing/formula_check.h"

#include <limits>

#include "platform/text/format.h"

namespace Portway {

using Pellix::Format;

int32_t FormulaCheck::Sample::GetSize() const {
  *Calls += "size() ";
  return 7;
}
bool FormulaCheck::Sample::IsHot() const {
  *Calls += "hot() ";
  return true;
}
int32_t FormulaCheck::Sample::Halve(int32_t number) const {
  *Calls += Format("half({0}) ", number);
  return number / 2;
}
int32_t FormulaCheck::Sample::Count(bool first, int32_t second) const {
  *Calls += Format("count({0},{1}) ", first, second);
  return first ? second : 0;
}
int32_t FormulaCheck::Sample::Fail() const {
  *Calls += "fail() ";
  throw Pellix::Exception("It failed");
}

std::span<const FormulaMethod> FormulaCheck::Sample::GetFormulaMethods() {
  static constexpr FormulaMethod kMethods[] = {
      FormulaMethod::Of<&Sample::GetSize>("size"), FormulaMethod::Of<&Sample::IsHot>("hot"),
      FormulaMethod::Of<&Sample::Halve>("half"),   FormulaMethod::Of<&Sample::Count>("half"),
      FormulaMethod::Of<&Sample::Fail>("fail"),
  };
  return kMethods;
}

FormulaCheck::FormulaCheck() {
  context_["c"]["two"] = 2;
  context_["c"]["least"] = std::numeric_limits<int32_t>::min();
  context_["c"]["yes"] = true;
  context_["c"]["d"]["big"] = 999;
  context_["c"]["it"] = &sample_;
  context_["it"] = &sample_;
  context_["none"];
}

std::string FormulaCheck::Run(std::string_view formula) {
  calls_.clear();
  try {
    if (!expression_ || formula != formula_) {
      formula_ = formula;
      expression_.reset();
      expression_.emplace(formula, &context_);
    }
    const FormulaValue result = expression_->Evaluate();
    const bool has_number = result.Type == TokenType::Integer || result.Type == TokenType::Boolean;
    return calls_ + Format("{0} {1}", result.Type, has_number ? result.Number : 0);
  } catch (const Pellix::Exception& e) {
    return calls_ + e.what();
  }
}

}  // namespace Portway
