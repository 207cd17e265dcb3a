#include "shared_support/formula/formula_variable.h"

namespace Portway {

FormulaVariable& FormulaVariable::operator[](std::string_view name) {
  const auto found = names_.find(name);
  if (found != names_.end()) return *found->second;
  return *names_.emplace(name, std::make_unique<FormulaVariable>()).first->second;
}

const FormulaVariable* FormulaVariable::Find(std::string_view name) const {
  const auto found = names_.find(name);
  return found == names_.end() ? nullptr : found->second.get();
}

void FormulaVariable::Set(FormulaValue value) {
  value_ = value;
  object_ = nullptr;
  methods_ = {};
}

}  // namespace Portway
