#pragma once

#include "assets/asset_manager.h"
#include "entities/entity.h"

namespace Vantor {
struct EntityAsset;
}

namespace Pellix {

/// Creates all entities of the program, and loads their models.
class EntityAssetManager final : public AssetManager {
 public:
  using AssetManager::AssetManager;

  /// Creates an entity without components, with an instance id that is never reused.
  Entity& CreateEntity();
  /// Detaches all components. Throws if the entity is destroyed already.
  void DestroyEntity(Entity& entity) { entities_.ReturnToPool(&entity); }

  int GetEntityCount() const { return entities_.GetUsedCount(); }

  void SetInitialEntityPoolCapacity(int capacity) { entities_.SetCapacity(capacity); }
  /// How many components of the class are made at once, when the first is needed.
  template <class T>
  void SetInitialComponentPoolCapacity(int capacity) {
    component_pools_.SetInitialCapacity<T>(capacity);
  }
  /// For classes without a capacity of their own.
  void SetDefaultInitialComponentPoolCapacity(int capacity) {
    component_pools_.SetDefaultInitialCapacity(capacity);
  }

  /// `is_loaded`: false if the asset couldn't be loaded. The entity then shows a cube.
  using OnInstantiated = std::function<void(bool is_loaded, Entity& entity)>;

  // Load an asset and copy it into the scene for an entity. The copy has an `EntityRef`.
  // `on_complete` runs later, unless the entity has been destroyed or the load cancelled by then.

  /// Throws if the entity already has a `PrimaryAssetComponent`.
  void LoadAndInstantiatePrimaryAsset(Entity& entity, std::string_view asset_name,
                                      OnInstantiated on_complete = {});
  /// Throws if the entity already has an asset with this key.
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
