#pragma once

#include <string_view>

#include "entities/entity.h"
#include "platform/math/quaternion.h"

namespace Vantor {

/// Makes entities of the current simulation into characters, and tells its observers. So far they
/// can move and be found, but not fight: they have one point of health, and no weapons or minds.
class CharacterSimLoader {
 public:
  /// `uid`: a row of the sheet `Characters`. The simulation needs its `BattleSimSystems`.
  static void SetUpCharacter(Entity& entity, std::string_view uid, const Vector3& position,
                             const Quaternion& rotation);
  /// When the spawner has added what it knows.
  static void FinishSetupCharacter(Entity& entity, bool is_player);
};

}  // namespace Vantor
