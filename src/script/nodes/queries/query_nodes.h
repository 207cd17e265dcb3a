/*
 * Gathers the registration of the query and event nodes, so that one call of `AddQueryNodes` puts
 * them all into a `NodeTypes`. Each group of nodes has its own function, which is only declared
 * and called here. A new group needs both a declaration and a call: a script that uses an
 * unregistered type fails to load.
 */
#pragma once

namespace Pellix {
// A declaration is enough, as the type is only passed on by reference.
class NodeTypes;
}

namespace Vantor {

// Each function adds the nodes of the file that defines it.

void AddAccountQueryNodes(Pellix::NodeTypes& types);
void AddAimQueryNodes(Pellix::NodeTypes& types);
void AddBuffNodes(Pellix::NodeTypes& types);
void AddCharacterQueryNodes(Pellix::NodeTypes& types);
void AddCombatQueryNodes(Pellix::NodeTypes& types);
void AddContentQueryNodes(Pellix::NodeTypes& types);
void AddDamageableNodes(Pellix::NodeTypes& types);
void AddEntityEventNodes(Pellix::NodeTypes& types);
void AddEntityQueryNodes(Pellix::NodeTypes& types);
void AddInteractableEventNodes(Pellix::NodeTypes& types);
void AddListQueryNodes(Pellix::NodeTypes& types);
void AddMapQueryNodes(Pellix::NodeTypes& types);
void AddMatchQueryNodes(Pellix::NodeTypes& types);
void AddMovementEventNodes(Pellix::NodeTypes& types);
void AddMovementQueryNodes(Pellix::NodeTypes& types);
void AddPlayerQueryNodes(Pellix::NodeTypes& types);
void AddTriggerZoneEventNodes(Pellix::NodeTypes& types);

/// The nodes that read the game, or wait for its events.
inline void AddQueryNodes(Pellix::NodeTypes& types) {
  AddAccountQueryNodes(types);
  AddAimQueryNodes(types);
  AddBuffNodes(types);
  AddCharacterQueryNodes(types);
  AddCombatQueryNodes(types);
  AddContentQueryNodes(types);
  AddDamageableNodes(types);
  AddEntityEventNodes(types);
  AddEntityQueryNodes(types);
  AddInteractableEventNodes(types);
  AddListQueryNodes(types);
  AddMapQueryNodes(types);
  AddMatchQueryNodes(types);
  AddMovementEventNodes(types);
  AddMovementQueryNodes(types);
  AddPlayerQueryNodes(types);
  AddTriggerZoneEventNodes(types);
}

}  // namespace Vantor
