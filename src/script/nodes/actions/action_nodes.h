#pragma once

namespace Pellix {
class NodeTypes;
}

namespace Vantor {

// Each function adds the nodes of the file that defines it.

void AddAbilityActionNodes(Pellix::NodeTypes& types);
void AddAbilityProjectileNodes(Pellix::NodeTypes& types);
void AddAllegianceNodes(Pellix::NodeTypes& types);
void AddDamageNodes(Pellix::NodeTypes& types);
void AddEnableDisableNodes(Pellix::NodeTypes& types);
void AddEntityActionNodes(Pellix::NodeTypes& types);
void AddHealthActionNodes(Pellix::NodeTypes& types);
void AddMovementActionNodes(Pellix::NodeTypes& types);
void AddSendEventNodes(Pellix::NodeTypes& types);
void AddWeaponActionNodes(Pellix::NodeTypes& types);

/// The nodes that act on the game.
inline void AddActionNodes(Pellix::NodeTypes& types) {
  AddAbilityActionNodes(types);
  AddAbilityProjectileNodes(types);
  AddAllegianceNodes(types);
  AddDamageNodes(types);
  AddEnableDisableNodes(types);
  AddEntityActionNodes(types);
  AddHealthActionNodes(types);
  AddMovementActionNodes(types);
  AddSendEventNodes(types);
  AddWeaponActionNodes(types);
}

}  // namespace Vantor
