#pragma once

#include "entities/entity.h"

namespace Vantor {

/// Adjusts, enables and disables the colliders of a character's limbs and aim assist.
class CharacterBody {
 public:
  /// Adjusts the colliders to the character's present posture.
  static void UpdateCharacterColliders(Entity& entity);
  static void EnableCharacterColliders(Entity& entity, bool is_enabled);
  static bool ShouldCharacterBeCrouching(const Entity& entity);
};

}  // namespace Vantor
