#pragma once

#include "script/nodes/node_types.h"

namespace Vantor {

// Each function adds nodes of the file that defines it.
void AddElementActionNodes(Pellix::NodeTypes& types);
void AddElementQueryNodes(Pellix::NodeTypes& types);
void AddOverrideButtonNode(Pellix::NodeTypes& types);
void AddPauseNodes(Pellix::NodeTypes& types);
void AddProgressEventNodes(Pellix::NodeTypes& types);
void AddScreenNodes(Pellix::NodeTypes& types);
void AddTutorialFlowNodes(Pellix::NodeTypes& types);
void AddWindowNodes(Pellix::NodeTypes& types);

/// Nodes for tutorials: they show texts, point at buttons, and wait until these are pressed.
inline void AddTutorialNodes(Pellix::NodeTypes& types) {
  // Not under `ForPlayer`, where a server's nodes only pass flows on, to their first output: pauses
  // affect both simulations, and overrides continue at another output.
  AddPauseNodes(types);
  AddOverrideButtonNode(types);
  const Pellix::NodeTypes::ForPlayer for_player(types);
  AddElementActionNodes(types);
  AddElementQueryNodes(types);
  AddProgressEventNodes(types);
  AddScreenNodes(types);
  AddTutorialFlowNodes(types);
  AddWindowNodes(types);
}

}  // namespace Vantor
