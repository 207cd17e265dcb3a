#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "entities/entity.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

class ColliderManager;

/// One of the shapes that represent an asset in the simulation, relative to the asset's root.
struct ColliderData {
  enum class Shape : int32_t { Box = 1, Capsule, Sphere };

  std::string_view Name;
  Shape Type;  // Content may contain other numbers.
  Vector3 Center;
  Vector3 Rotation;  // Euler angles in degrees.
  /// The full extents. Round shapes take their diameter from x.
  Vector3 Size;
};

/// Makes colliders from `GameService::AssetSimContentDatabase`.
class ColliderSimLoader {
 public:
  /// Appended to the name of an object whose shape is unknown.
  static constexpr std::string_view DEGENERATE_OBJ_SUFFIX = "_DEGENERATE";

  /// Empty for an asset without a row. Skips colliders with missing or infinite values, and logs a
  /// warning.
  static std::vector<ColliderData> ReadColliders(std::string_view asset_name);
  /// Sets the object's name and gives it the shape, centred on its origin. Doesn't move the object.
  static void AddShape(SceneObject& object, const ColliderData& data);

  /// Puts the asset into the world as scenery: an entity for each of its colliders.
  static void LoadCollider(std::string_view asset_name, const Vector3& root_position,
                           const Vector3& root_rotation, ColliderManager& manager);
};

}  // namespace Vantor
