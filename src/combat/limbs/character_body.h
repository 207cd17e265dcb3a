#pragma once

#include "entities/entity.h"

namespace Vantor {

/// How the limbs of a character follow what it does.
class CharacterBody {
 public:
  /// Brings its limbs into the posture that it has now.
  static void UpdateCharacterColliders(Entity& entity);
  static void EnableCharacterColliders(Entity& entity, bool is_enabled);
  static bool ShouldCharacterBeCrouching(const Entity& entity);
};

}  // namespace Vantor
