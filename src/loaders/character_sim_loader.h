#pragma once

#include <string_view>

#include "entities/entity.h"
#include "platform/math/quaternion.h"

namespace Vantor {

/// Turns entities of the current simulation into characters and back, and sends events about it.
/// The simulation must have its `BattleSimSystems`.
class CharacterSimLoader {
 public:
  /// `uid`: a row of the sheet `Characters`. The character has neither health nor AI yet.
  static void SetUpCharacter(Entity& entity, std::string_view uid, const Vector3& position,
                             const Quaternion& rotation);
  /// To be called after the spawner has set the character's side, player and level.
  static void FinishSetupCharacter(Entity& entity, bool is_player);
  /// The entity keeps its tags and scripts; whoever created the entity must still destroy it.
  static void TearDownCharacter(Entity& entity);

  /// Lets a behaviour tree control the character, in place of any earlier one. Requires a
  /// `BehaviorLoader` in `GameSim`.
  static void SetUpAI(Entity& entity, std::string_view behavior_uid);
  static void TearDownAI(Entity& entity);
};

}  // namespace Vantor
