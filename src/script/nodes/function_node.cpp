/*
 * Lets a function node preload what its text input names, and keeps cancelling away from nodes
 * whose row asked to ignore it.
 */
#include "script/nodes/function_node.h"

namespace Pellix {

void NodeFunction::Node::Preload() {
  if (!description_.Preload) return;
  const Port* input = FindInput(description_.PreloadedInput);
  // The cast below is unchecked, so the named port must exist and hold text.
  assert(input && &input->GetType() == &ValueType::Of<TextValue>());
  description_.Preload(GetScript(),
                       static_cast<const ValueInput<TextValue>*>(input)->GetValue().Get());
}

void NodeFunction::Node::OnCancel(bool cancel) {
  if (!description_.IgnoresCancel) ScriptNode::OnCancel(cancel);
}

}  // namespace Pellix
