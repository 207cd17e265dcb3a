#pragma once

#include "entities/entity.h"

namespace Vantor {

/// What the battle's parts ask about characters.
class CharacterUtils {
 public:
  /// Who has no health is dead too.
  static bool IsCharacterDead(const Entity& entity);
  /// Whether `other` sees it so.
  static bool IsCharacterAnEnemy(const Entity& entity, const Entity& other);
};

}  // namespace Vantor
