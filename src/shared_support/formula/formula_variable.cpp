/*
 * Keeps a tree of named variables and finds them by path. Reading a value follows the whole path,
 * such as `const` and then `base`, whereas a call needs only the part before the first dot. Each
 * variable is allocated on its own, so pointers to it stay valid while names are added.
 */
#include "shared_support/formula/formula_variable.h"

#include "core/utils/string_utils.h"
#include "platform/text/format.h"
#include "shared_support/formula/formula_exceptions.h"

namespace Portway {

using Pellix::Format;

FormulaVariable& FormulaVariable::operator[](std::string_view name) {
  const auto found = names_.find(name);
  if (found != names_.end()) return *found->second;
  return *names_.emplace(name, std::make_unique<FormulaVariable>()).first->second;
}

const FormulaVariable* FormulaVariable::Find(std::string_view name) const {
  const auto found = names_.find(name);
  return found == names_.end() ? nullptr : found->second.get();
}

const FormulaVariable& FormulaVariable::Resolve(std::string_view name) const {
  const auto parts = Pellix::StringUtils::StringToList(name, ".");
  const FormulaVariable* variable = parts.size() > 1 ? this : nullptr;
  // After a missing part the pointer stays null, so the error below names the whole path.
  for (const std::string& part : parts) {
    if (variable) variable = variable->Find(part);
  }
  if (variable) return *variable;
  throw InvalidExpressionException(Format("Expression '{0}' is incorrect", name));
}

const FormulaVariable& FormulaVariable::ResolveObject(std::string_view function) const {
  const size_t dot = function.find('.');
  if (dot == function.npos) {
    throw InvalidExpressionException(Format("Function name '{0}' is invalid", function));
  }
  const std::string_view name = function.substr(0, dot);
  if (const FormulaVariable* variable = Find(name)) return *variable;
  throw ContextInformationMissingException(Format("Context does not have an entry for: {0}", name));
}

// Replaces only what the variable itself stands for: a number must not keep an earlier object's
// methods, but the names below stay.
void FormulaVariable::Set(FormulaValue value) {
  value_ = value;
  object_ = nullptr;
  methods_ = {};
}

}  // namespace Portway
