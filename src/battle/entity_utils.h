#pragma once

#include <string_view>

#include "entities/entity.h"
#include "platform/scene_object.h"

namespace Vantor {

/// What leads from entities to the scene and back.
class EntityUtils {
 public:
  /// Whom the object, or the nearest one above it, belongs to; null if it is scenery.
  static Entity* GetEntity(const Ref<SceneObject>& object);
  static bool CanUseCover(const Entity& entity);
};

class EntityTagUtils {
 public:
  static constexpr std::string_view MELEE_IN_ATTACK_TAG = "melee_in_attack";

  static bool HasTag(const Entity& entity, std::string_view tag);
};

}  // namespace Vantor
