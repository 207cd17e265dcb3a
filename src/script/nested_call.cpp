#include "script/nested_call.h"

#include <algorithm>

#include "script/script.h"
#include "script/script_node.h"

namespace Pellix {

void NestedCall::EndEndlessScript() {
  // Neither end of the calls tells whose fault it is: outside may stand one who has only set the
  // faulty script off, and inside one who only listens to its events.
  int suspect = GetDepth() / 2;
  if (last_number_ - first_number_ >= MAX_COUNT) {
    // The innermost call that has led to most of them.
    suspect = GetDepth() - 1;
    while (suspect > 0 && last_number_ - open_[suspect].Number < MAX_COUNT / 2) suspect--;
  }
  first_number_ = last_number_;
  const auto end = open_.begin() + GetDepth();
  const auto culprit = std::find_if(open_.begin() + suspect, end, [](const OpenCall& call) {
    return !call.Node->GetScript().IsEndless();
  });
  if (culprit != end) culprit->Node->GetScript().EndEndless(*culprit->Node);
}

}  // namespace Pellix
