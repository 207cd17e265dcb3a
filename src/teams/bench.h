#pragma once

#include "entities/entity.h"

namespace Vantor {

/// Where characters wait that are not in play.
class Bench {
 public:
  /// Brings a character into play.
  static void ActivateCharacter(Entity& entity);
  /// Takes it out of all that moves it or lets it decide.
  static void DeactivateCharacter(Entity& entity);
  /// The same for good, once: it also leaves the battle, and its scripts end.
  static void DespawnCharacter(Entity& entity);
};

}  // namespace Vantor
