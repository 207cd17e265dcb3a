#pragma once

#include "assets/asset_manager.h"
#include "entities/entity.h"

namespace Vantor {
struct EntityAsset;
}

namespace Pellix {

/// Makes the entities of everything that runs in the program, and loads what they look like.
class EntityAssetManager final : public AssetManager {
 public:
  using AssetManager::AssetManager;

  /// Creates an entity without components, with an instance id that is never reused.
  Entity& CreateEntity();
  /// Detaches all components. Refused for an entity that is destroyed already.
  void DestroyEntity(Entity& entity) { entities_.ReturnToPool(&entity); }

  /// How many live.
  int GetEntityCount() const { return entities_.GetUsedCount(); }

  void SetInitialEntityPoolCapacity(int capacity) { entities_.SetCapacity(capacity); }
  /// How many components of the class are made at once, when the first is needed.
  template <class T>
  void SetInitialComponentPoolCapacity(int capacity) {
    component_pools_.SetInitialCapacity<T>(capacity);
  }
  /// For all other classes.
  void SetDefaultInitialComponentPoolCapacity(int capacity) {
    component_pools_.SetDefaultInitialCapacity(capacity);
  }

  /// False when the asset could not be had. The entity shows a cube in its place.
  using OnInstantiated = std::function<void(bool is_loaded, Entity& entity)>;

  // Copy an asset into the scene for an entity and mark the copy with an `EntityRef`. They call
  // back in a later frame; never if the entity has given the asset up by then.

  /// Refused if the entity has one.
  void LoadAndInstantiatePrimaryAsset(Entity& entity, std::string_view asset_name,
                                      OnInstantiated on_complete = {});
  /// Refused if the key is taken.
  void LoadAndInstantiateSecondaryAsset(Entity& entity, std::string_view key,
                                        std::string_view asset_name,
                                        OnInstantiated on_complete = {});
  static void DestroyAndUnloadPrimaryAsset(Entity& entity);
  static void DestroyAndUnloadSecondaryAsset(Entity& entity, std::string_view key);

 private:
  void LoadInto(Vantor::EntityAsset& place, Entity& entity, std::string_view asset_name,
                OnInstantiated on_complete);

  ComponentPools component_pools_;
  Pool<Entity> entities_{[this] { return std::make_unique<Entity>(component_pools_); }};
  int next_id_ = 0;
  InstanceId last_instance_id_;
};

}  // namespace Pellix
