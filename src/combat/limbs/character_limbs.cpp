/*
 * Builds the hit limbs of a character from the named colliders of its asset. GetCharacterLimbs
 * looks up the asset name, replaces it by the default asset if there are no colliders for it, and
 * then uses a cache keyed by asset. The first request for an asset reads its colliders and runs
 * CreateLimb for each LimbId. Later requests return the same array, so characters with the same
 * asset share their limbs.
 */
#include "combat/limbs/character_limbs.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/shape_sheets.h"
#include "core/logging/debug.h"
#include "entities/map/collider_sim_loader.h"
#include "game/game_service.h"

namespace Vantor {
namespace {

// Any type other than box and capsule becomes a sphere.
LimbShape ToLimbShape(ColliderData::Shape type) {
  if (type == ColliderData::Shape::Box) return LimbShape::Box;
  return type == ColliderData::Shape::Capsule ? LimbShape::Capsule : LimbShape::Sphere;
}

/// Logs an error if a limb of this shape can't have this size, such as a sphere with different
/// extents. The limb is created nevertheless.
void ValidateSize(LimbShape shape, const Vector3& size) {
  // Round limbs are compared exactly: a capsule of (0.5, 1.8, 0.5) passes, but a sphere of (1, 2,
  // 1) is reported. Boxes may have any extents that aren't negative.
  const bool is_round = shape == LimbShape::Box ||
                        (size.Z == size.X && (shape == LimbShape::Capsule || size.Y == size.X));
  if (is_round && std::min({size.X, size.Y, size.Z}) >= 0) return;
  Debug::LogErrorFormat("Invalid {0} limb size: {1}", EnumTable<LimbShape>::GetName(shape),
                        Format("({0}, {1}, {2})", size.X, size.Y, size.Z));
}

std::optional<CharacterLimb> CreateLimb(LimbId id, const std::vector<ColliderData>& colliders) {
  const std::string name = std::string("col_") + EnumTable<LimbId>::GetName(id);
  const auto upright = std::ranges::find(colliders, name, &ColliderData::Name);
  // The upright collider decides whether the limb exists. Crouch variants without it are ignored.
  if (upright == colliders.end()) return std::nullopt;

  const LimbShape shape = ToLimbShape(upright->Type);
  const auto get_pose = [&](const char* variant) {
    const auto found = std::ranges::find(colliders, name + variant, &ColliderData::Name);
    // A missing crouch variant takes over the upright pose, so the limb then stays in place when
    // the character crouches. The empty suffix finds the upright collider itself, which is how its
    // size gets validated too.
    if (found == colliders.end()) return LimbPose{upright->Center, upright->Size};
    ValidateSize(shape, found->Size);
    return LimbPose{found->Center, found->Size};
  };
  return CharacterLimb{upright->Name, shape, get_pose(""), get_pose("_Crouch_Left"),
                       get_pose("_Crouch_Right")};
}

}  // namespace

const CharacterLimbs& CharacterColliderFactory::GetCharacterLimbs(std::string_view character_uid) {
  std::string_view asset =
      Service::GetContentDatabase().GetString(character_uid, CharactersColumnId::AssetName, "");
  if (!GameService::Get().AssetSimContentDatabase->HasUid(SimDataSheetId::Colliders, asset)) {
    Debug::LogErrorFormat("Missing collider info {0} (asset {1}), defaulting to {2}", character_uid,
                          asset, DEFAULT_IF_NOT_FOUND);
    asset = DEFAULT_IF_NOT_FOUND;
  }
  // The key is the asset after the fallback, so all characters without colliders share the
  // default's entry. The check above runs before the cache is used and therefore logs its error on
  // each request.
  const auto [entry, is_new] = collider_cache_.try_emplace(std::string(asset));
  CharacterLimbs& limbs = entry->second;
  if (is_new) {
    const std::vector<ColliderData> colliders = ColliderSimLoader::ReadColliders(asset);
    for (size_t i = 0; i < limbs.size(); i++) {
      limbs[i] = CreateLimb(static_cast<LimbId>(i), colliders);
    }
  }
  return limbs;
}

}  // namespace Vantor
