#pragma once

namespace Pellix {
class NodeTypes;
}

namespace Vantor {

// Each file of this folder ends with the list of its nodes.

void AddEntityActionNodes(Pellix::NodeTypes& types);
void AddMovementActionNodes(Pellix::NodeTypes& types);
void AddSendEventNodes(Pellix::NodeTypes& types);

/// The nodes that act on the game.
inline void AddActionNodes(Pellix::NodeTypes& types) {
  AddEntityActionNodes(types);
  AddMovementActionNodes(types);
  AddSendEventNodes(types);
}

}  // namespace Vantor
