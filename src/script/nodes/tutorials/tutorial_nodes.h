#pragma once

#include "script/nodes/node_types.h"

namespace Vantor {

// Each file of this folder ends with the list of its nodes.
void AddElementActionNodes(Pellix::NodeTypes& types);
void AddElementQueryNodes(Pellix::NodeTypes& types);
void AddOverrideButtonNode(Pellix::NodeTypes& types);
void AddPauseNodes(Pellix::NodeTypes& types);
void AddProgressEventNodes(Pellix::NodeTypes& types);
void AddScreenNodes(Pellix::NodeTypes& types);
void AddTutorialFlowNodes(Pellix::NodeTypes& types);
void AddWindowNodes(Pellix::NodeTypes& types);

/// What leads players through the menus: nodes that talk to them, point at buttons, and wait until
/// these are pressed.
inline void AddTutorialNodes(Pellix::NodeTypes& types) {
  // A pause holds up both simulations. The other has a way out for each way in.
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
