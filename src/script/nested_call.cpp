#include "script/nested_call.h"

#include "script/script.h"
#include "script/script_node.h"

namespace Pellix {

void NestedCall::EndEndlessScript() {
  // Neither the outermost nor the innermost call identifies the endless script: the first may only
  // have started it, and the last may only react to its events. So the culprit is the node whose
  // calls make up half of the limit.
  ScriptNode* culprit = nullptr;
  int depth = 0;
  for (const NestedCall* call = innermost_; call; call = call->outer_) {
    if (!call->node_.GetScript().IsEndless()) culprit = &call->node_;
    if (++depth == MAX_DEPTH / 2 || last_number_ - call->number_ >= MAX_COUNT / 2) break;
  }
  end_ = last_number_ + MAX_COUNT;
  if (culprit) culprit->GetScript().EndEndless(*culprit);
}

}  // namespace Pellix
