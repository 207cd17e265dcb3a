#pragma once

namespace Pellix {

class NodeTypes;

// Each function adds the nodes of the file that defines it.

void AddCurveNodes(NodeTypes& types);
void AddEventNodes(NodeTypes& types);
void AddFlowNodes(NodeTypes& types);
void AddListNodes(NodeTypes& types);
void AddLogNodes(NodeTypes& types);
void AddMathNodes(NodeTypes& types);
void AddRegisterNodes(NodeTypes& types);
void AddSpaceNodes(NodeTypes& types);
void AddSwitchNodes(NodeTypes& types);
void AddTimerNodes(NodeTypes& types);
void AddValueNodes(NodeTypes& types);

/// Nodes for scripts of any kind, such as those for flow, values and timers.
inline void AddGenericNodes(NodeTypes& types) {
  AddCurveNodes(types);
  AddEventNodes(types);
  AddFlowNodes(types);
  AddListNodes(types);
  AddLogNodes(types);
  AddMathNodes(types);
  AddRegisterNodes(types);
  AddSpaceNodes(types);
  AddSwitchNodes(types);
  AddTimerNodes(types);
  AddValueNodes(types);
}

}  // namespace Pellix
