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

/// Position and size of a limb in one posture, relative to its character.
struct LimbPose {
  Vector3 Center;
  /// The full extent. For spheres and capsules, x is the diameter. Capsules are upright.
  Vector3 Size;
};

/// A part of a character that can be hit.
struct CharacterLimb {
  std::string_view Name;
  LimbShape Shape = LimbShape::Sphere;
  LimbPose Default;
  LimbPose CrouchLeft;
  LimbPose CrouchRight;
};

/// The limbs of a character, indexed by `LimbId`. Limbs that the character doesn't have are empty.
using CharacterLimbs = std::array<std::optional<CharacterLimb>, static_cast<size_t>(LimbId::Count)>;

/// Creates the limbs of characters, and caches them. Each limb is made from the colliders that the
/// game's content lists for the character's model, such as "col_Head" and "col_Head_Crouch_Left".
class CharacterColliderFactory {
 public:
  /// The asset whose colliders are used for characters whose own asset has none. Each such case
  /// logs an error.
  static constexpr std::string_view DEFAULT_IF_NOT_FOUND = "charGenericTrooper";

  /// The returned reference is valid as long as the factory exists.
  const CharacterLimbs& GetCharacterLimbs(std::string_view character_uid);

 private:
  TextMap<CharacterLimbs> collider_cache_;
};

}  // namespace Vantor
