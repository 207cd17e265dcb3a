#pragma once

#include "script/script_node.h"

namespace Pellix {

/// A variable of a script. It keeps its value from start to start; an entity only while that lives.
template <class T>
class RegisterNode final : public ScriptNode {
  void Save(Flow) { value_.Value = input_.GetValue(); }

  ScriptInput<&RegisterNode::Save> save_{this, "Save"};
  ValueInput<T> input_{this, "Input"};
  StoredOutput<T> value_{this, "Value"};
};

}  // namespace Pellix
