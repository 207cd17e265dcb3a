#pragma once

#include "entities/component_base.h"
#include "platform/math/vector.h"
#include "platform/text/enum_table.h"

namespace Vantor {

PELLIX_ENUM(MeleeState, Ready, PrepJump, LeapToAttack, Attacking, PrepReturn, Returning,
            LandedBack);
PELLIX_ENUM(MeleeDefenseState, Ready, FaceAttacker, Attacking, TurnBack);

/// A leap at somebody, the blow, and the leap back.
struct MeleeAttack {
  MeleeState CurrentState = MeleeState::Ready;
  Vector3 OriginPos;
  Vector3 DestinationPos;
  /// The blow comes from the right of the target.
  bool TargetOnLeft = false;
};

/// A turn toward somebody who leaps at the entity, the parry, and the turn back.
struct MeleeDefense {
  MeleeDefenseState CurrentState = MeleeDefenseState::Ready;
  Vector3 OriginalFacingDir;
  Vector3 AttackerFacingDir;
  bool IsFacingAttacker = false;
};

class MeleeAttackSimComponent final : public CustomComponent<MeleeAttackSimComponent>,
                                      public MeleeAttack {
 private:
  void OnDetached(Entity&) override { static_cast<MeleeAttack&>(*this) = {}; }
};

class MeleeDefenseSimComponent final : public CustomComponent<MeleeDefenseSimComponent>,
                                       public MeleeDefense {
 private:
  void OnDetached(Entity&) override { static_cast<MeleeDefense&>(*this) = {}; }
};

}  // namespace Vantor
