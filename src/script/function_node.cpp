/*
 * Applies the options in a function node's description: where it acts, what it preloads and
 * whether it reacts to cancelling.
 */
#include "script/function_node.h"

#include "core/host/service.h"

namespace Pellix {

bool NodeFunction::Node::ActsHere() const {
  return !description_.IsClientOnly || Service::GetSim().IsClient();
}

void NodeFunction::Node::Preload() {
  if (!description_.Preload || !ActsHere()) return;
  const Port* input = FindInput(description_.PreloadedInput);
  // The cast below is unchecked, so PreloadedInput must name a text input.
  assert(input && &input->GetType() == &ValueType::Of<TextValue>());
  description_.Preload(GetScript(),
                       static_cast<const ValueInput<TextValue>*>(input)->GetValue().Get());
}

void NodeFunction::Node::OnCancel(bool cancel) {
  if (!description_.IgnoresCancel) ScriptNode::OnCancel(cancel);
}

}  // namespace Pellix
