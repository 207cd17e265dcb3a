#include "script/nested_call.h"

#include "script/script.h"
#include "script/script_node.h"

namespace Pellix {

void NestedCall::EndEndlessScript() {
  // Neither end of the calls tells whose fault it is: outside may stand one who has only set the
  // faulty script off, and inside one who only listens to its events. It is whoever has led to half
  // of what is too much.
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
