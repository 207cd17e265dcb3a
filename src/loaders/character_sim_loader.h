#pragma once

#include <string_view>

#include "entities/entity.h"
#include "platform/math/quaternion.h"

namespace Vantor {

/// Turns entities of the current simulation into characters and back, and sends its events. The
/// simulation needs its `BattleSimSystems`.
class CharacterSimLoader {
 public:
  /// `uid`: a row of the sheet `Characters`. It has no health yet, and does not aim.
  static void SetUpCharacter(Entity& entity, std::string_view uid, const Vector3& position,
                             const Quaternion& rotation);
  /// When the spawner has added what it knows: side, player, level.
  static void FinishSetupCharacter(Entity& entity, bool is_player);
  /// The entity stays, with its tags and scripts, for whoever made it to give back.
  static void TearDownCharacter(Entity& entity);

  /// Lets a behaviour tree lead the character, in place of any that did. The simulation needs its
  /// `BehaviorLoader`.
  static void SetUpAI(Entity& entity, std::string_view behavior_uid);
  static void TearDownAI(Entity& entity);
};

}  // namespace Vantor
