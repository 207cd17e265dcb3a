/*
 * Fills a registry by calling the function of each node group once, in turn.
 */
#include "script/nodes/node_lists.h"

namespace Pellix {

void AddAllNodes(NodeTypes& types) {
  AddEventNodes(types);
  AddFlowNodes(types);
  AddListNodes(types);
  AddMathNodes(types);
  AddSwitchNodes(types);
  AddTimerNodes(types);
  AddValueNodes(types);
}

}  // namespace Pellix
