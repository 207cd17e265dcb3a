#pragma once

#include "entities/map/dynamic_object_manager.h"

namespace Vantor {

/// Turns entities of the current simulation into objects of its map, and sends events about it.
class DynamicObjectSimLoader {
 public:
  static void SetUpDynamicObject(Entity& entity, const DynamicObjectSpawnData& data);
  /// To be called when the spawner has set the object's data.
  static void FinishSetupDynamicObject(Entity& entity);
  /// The entity keeps its scripts; whoever created the entity must still destroy it.
  static void TearDownDynamicObject(Entity& entity);
};

}  // namespace Vantor
