/*
 * Destroys the registered entities that still exist; handles whose entity is already gone are
 * skipped.
 */
#include "entities/zones/map_colliders.h"

#include "core/host/service.h"
#include "entities/entity_asset_manager.h"

namespace Vantor {

void ColliderManager::Clear() {
  for (const EntityHandle& entity : entities_) {
    if (entity) Service::GetAssetManager().DestroyEntity(*entity.Get());
  }
  entities_.clear();
}

}  // namespace Vantor
