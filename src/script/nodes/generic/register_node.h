#pragma once

#include "script/script_node.h"

namespace Pellix {

/// A variable of a script. Keeps its value when the script restarts; an entity only while it lives.
template <class T>
class RegisterNode final : public ScriptNode {
  void Save(Flow) { value_.Value = input_.GetValue(); }

  ScriptInput<&RegisterNode::Save> save_{this, "Save"};
  ValueInput<T> input_{this, "Input"};
  StoredOutput<T> value_{this, "Value"};
};

}  // namespace Pellix
