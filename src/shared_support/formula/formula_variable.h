#pragma once

#include <map>
#include <memory>
#include <string>

#include "shared_support/formula/formula_method.h"

namespace Portway {

/// A name that formulas can use. It stands for nothing, a number, a truth value or an object whose
/// methods can be called, and there may be further names below it. Names are never removed, so that
/// formulas can keep pointers to them; their values may change at any time.
class FormulaVariable {
 public:
  FormulaVariable() = default;
  FormulaVariable(const FormulaVariable&) = delete;

  /// The variable of that name below this one, added if it is missing.
  FormulaVariable& operator[](std::string_view name);
  /// Null if the name is missing.
  const FormulaVariable* Find(std::string_view name) const;

  // For a formula's context: look up names that are joined with ".". Throw if one is missing.

  /// Finds a value such as "const.baseHealth". Throws for a name without a ".".
  const FormulaVariable& Resolve(std::string_view name) const;
  /// The object whose method is called: "entity" for "entity.getLevel".
  const FormulaVariable& ResolveObject(std::string_view function) const;

  bool IsNothing() const { return value_.Type == TokenType::Unknown && !object_ && names_.empty(); }

  void operator=(std::same_as<int32_t> auto number) { Set(ToFormulaValue(number)); }
  void operator=(std::same_as<bool> auto truth) { Set(ToFormulaValue(truth)); }
  /// The object must live until the variable changes. After null, the variable stands for nothing.
  template <class T>
  void operator=(const T* object) {
    Set({TokenType::Unknown, 0});
    if (!object) return;
    object_ = object;
    methods_ = T::GetFormulaMethods();
  }

  /// Of type `Unknown` unless the variable is a number or a truth value.
  FormulaValue GetValue() const { return value_; }
  /// Null unless the variable is an object.
  const void* GetObject() const { return object_; }
  std::span<const FormulaMethod> GetMethods() const { return methods_; }

 private:
  void Set(FormulaValue value);

  FormulaValue value_{TokenType::Unknown, 0};
  const void* object_ = nullptr;
  std::span<const FormulaMethod> methods_;
  std::map<std::string, std::unique_ptr<FormulaVariable>, std::less<>> names_;
};

}  // namespace Portway
