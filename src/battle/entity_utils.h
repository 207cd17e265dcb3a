#pragma once

#include "entities/entity.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// What leads from entities to the scene and back.
class EntityUtils {
 public:
  /// Whom the object, or the nearest one above it, belongs to; null if it is scenery.
  static Entity* GetEntity(const Ref<SceneObject>& object);
  static bool CanUseCover(const Entity& entity);
};

}  // namespace Vantor
