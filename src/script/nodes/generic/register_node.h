#pragma once

#include "script/script_node.h"

namespace Pellix {

/// A script's variable. Keeps its value when the script restarts; a destroyed entity reads as null.
template <class T>
class RegisterNode final : public ScriptNode {
  void Save(Flow) { value_.Value = input_.GetValue(); }

  ScriptInput<&RegisterNode::Save> save_{this, "Save"};
  ValueInput<T> input_{this, "Input"};
  StoredOutput<T> value_{this, "Value"};
};

}  // namespace Pellix
