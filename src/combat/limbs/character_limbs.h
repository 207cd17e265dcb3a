#pragma once

#include <array>
#include <optional>
#include <string_view>

#include "core/collections/text_map.h"
#include "core/vantor.h"
#include "platform/math/vector.h"
#include "platform/text/enum_table.h"

namespace Vantor {

PELLIX_ENUM(LimbId, Head, Body, LeftArm, RightArm, LeftLeg, RightLeg, Count);
PELLIX_ENUM(LimbShape, Box, Sphere, Capsule);

/// Where a limb is in one posture, in the space of its character.
struct LimbPose {
  Vector3 Center;
  /// From side to side. Round shapes take their diameter from x; capsules stand upright.
  Vector3 Size;
};

/// A part of a figure at which it can be hit.
struct CharacterLimb {
  std::string_view Name;
  LimbShape Shape = LimbShape::Sphere;
  LimbPose Default;
  LimbPose CrouchLeft;
  LimbPose CrouchRight;
};

/// By `LimbId`; a figure need not have all.
using CharacterLimbs = std::array<std::optional<CharacterLimb>, static_cast<size_t>(LimbId::Count)>;

/// Reads the limbs of each figure once from the asset simulation data: the colliders "col_Head" and
/// so on, and the same with "_Crouch_Left" and "_Crouch_Right".
class CharacterColliderFactory {
 public:
  /// Stands in, with an error in the log, for a figure that has no colliders.
  static constexpr std::string_view DEFAULT_IF_NOT_FOUND = "charGenericTrooper";

  /// They live as long as the factory.
  const CharacterLimbs& GetCharacterLimbs(std::string_view character_uid);

 private:
  TextMap<CharacterLimbs> collider_cache_;
};

}  // namespace Vantor
