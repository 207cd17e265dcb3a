#pragma once

#include <any>
#include <string_view>

#include "core/collections/text_map.h"

namespace Pellix {

/// What the nodes of one script tell each other beside its connections, by names of their choice.
class Blackboard {
 public:
  /// The variable, made with `initial` when it is first asked for. Throws if it is of another type.
  template <class T>
  T& GetVariable(std::string_view name, T initial = T()) {
    auto variable = variables_.find(name);
    if (variable == variables_.end()) {
      variable = variables_.emplace(name, std::move(initial)).first;
    }
    return std::any_cast<T&>(variable->second);
  }

 private:
  TextMap<std::any> variables_;
};

}  // namespace Pellix
