#pragma once

namespace Pellix {
class NodeTypes;
}

namespace Vantor {

// Each file of this folder ends with the list of its nodes.

void AddEntityQueryNodes(Pellix::NodeTypes& types);
void AddInteractableEventNodes(Pellix::NodeTypes& types);
void AddTriggerZoneEventNodes(Pellix::NodeTypes& types);

/// The nodes that read the game, or wait for its events.
inline void AddQueryNodes(Pellix::NodeTypes& types) {
  AddEntityQueryNodes(types);
  AddInteractableEventNodes(types);
  AddTriggerZoneEventNodes(types);
}

}  // namespace Vantor
