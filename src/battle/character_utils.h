#pragma once

#include <string_view>

#include "entities/entity.h"

namespace Vantor {

/// What the battle's parts ask about characters.
class CharacterUtils {
 public:
  /// Who has no health is dead too.
  static bool IsCharacterDead(const Entity& entity);
  /// Whether `other` sees it so.
  static bool IsCharacterAnEnemy(const Entity& entity, const Entity& other);

  /// Takes a character out of all that steps it, as when it goes to the bench.
  static void DeactivateCharacter(Entity& entity);

  /// Empty if the character has none. The text lives as long as the content.
  static std::string_view GetCoverAbilityScriptId(std::string_view character_uid);
};

}  // namespace Vantor
