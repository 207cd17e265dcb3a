#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "entities/entity.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

class ColliderManager;

/// One of the shapes that stand for an asset in the simulation, in the space of the asset's root.
struct ColliderData {
  enum class Shape : int32_t { Box = 1, Capsule, Sphere };

  std::string_view Name;
  Shape Type;  // Content may name others.
  Vector3 Center;
  Vector3 Rotation;  // Euler angles in degrees.
  /// From side to side. Round shapes take their diameter from x.
  Vector3 Size;
};

/// Makes colliders from the game's asset simulation data.
class ColliderSimLoader {
 public:
  /// Ends the name of an object whose shape is unknown.
  static constexpr std::string_view DEGENERATE_OBJ_SUFFIX = "_DEGENERATE";

  /// None for an asset without a row. Those that make no sense are left out with a warning.
  static std::vector<ColliderData> ReadColliders(std::string_view asset_name);
  /// Names the object and gives it the shape around its origin; it does not place it.
  static void AddShape(SceneObject& object, const ColliderData& data);

  /// Puts the asset into the world as scenery: an entity for each of its colliders.
  static void LoadCollider(std::string_view asset_name, const Vector3& root_position,
                           const Vector3& root_rotation, ColliderManager& manager);
};

}  // namespace Vantor
