#pragma once

namespace Pellix {

class NodeTypes;

// Each file of nodes ends with the list of its own.

void AddEventNodes(NodeTypes& types);
void AddFlowNodes(NodeTypes& types);
void AddListNodes(NodeTypes& types);
void AddMathNodes(NodeTypes& types);
void AddSwitchNodes(NodeTypes& types);
void AddTimerNodes(NodeTypes& types);
void AddValueNodes(NodeTypes& types);

/// All nodes that scripts may use.
void AddAllNodes(NodeTypes& types);

}  // namespace Pellix
