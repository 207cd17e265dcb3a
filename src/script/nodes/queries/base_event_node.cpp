/*
 * Passes an event on as a flow once Accept has agreed and filled any outputs.
 */
#include "script/nodes/queries/base_event_node.h"

namespace Vantor {

bool BaseEventNode::Accept(Object*) { return true; }

void BaseEventNode::OnEvent(Object* cookie) {
  if (Accept(cookie)) output_.Call(Flow());
}

}  // namespace Vantor
