#pragma once

#include "entities/map/dynamic_object_manager.h"

namespace Vantor {

/// Turns entities of the current simulation into objects of its map, and sends its events.
class DynamicObjectSimLoader {
 public:
  static void SetUpDynamicObject(Entity& entity, const DynamicObjectSpawnData& data);
  /// When the spawner has added what it knows.
  static void FinishSetupDynamicObject(Entity& entity);
  /// The entity stays, with its scripts, for whoever made it to give back.
  static void TearDownDynamicObject(Entity& entity);
};

}  // namespace Vantor
