#pragma once

#include <any>
#include <string>
#include <string_view>

#include "core/collections/text_map.h"
#include "platform/text/format.h"
#include "script/value_type.h"

namespace Pellix {

/// Named values that the nodes of one script share without connections.
class Blackboard {
 public:
  /// Finds the variable, or creates it with `initial`. New variables don't invalidate the
  /// reference. Throws if the variable is of another type. `T` is a type that ports can carry.
  template <class T>
  T& GetVariable(std::string_view name, T initial = T()) {
    auto variable = variables_.find(name);
    if (variable == variables_.end()) {
      variable = variables_.emplace(name, Variable{&ValueType::Of<T>(), initial}).first;
    }
    if (T* value = std::any_cast<T>(&variable->second.Value)) return *value;
    throw ArgumentException(
        Format("<b>Blackboard:</b> Can't cast value '{0}' to blackboard variable of name '{1}' and "
               "type '{2}'",
               ToAny(initial).IsNull() ? "null" : ToAny(initial).ToText(), name,
               variable->second.Type->Name));
  }

 private:
  struct Variable {
    const ValueType* Type;
    std::any Value;
  };

  TextMap<Variable> variables_;
};

}  // namespace Pellix
