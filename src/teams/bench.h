#pragma once

#include "entities/entity.h"

namespace Vantor {

/// Activates and benches characters. Each player has one active hero; the other heroes of the team
/// are benched, which means that they don't take part in the fight.
class Bench {
 public:
  /// Makes the character active: adds it to the systems that update only active characters.
  static void ActivateCharacter(Entity& entity);
  /// Benches the character: removes it from the systems that update only active characters.
  static void DeactivateCharacter(Entity& entity);
  /// Removes the character from the battle permanently, and ends its scripts. Further calls for the
  /// same character have no effect.
  static void DespawnCharacter(Entity& entity);
};

}  // namespace Vantor
