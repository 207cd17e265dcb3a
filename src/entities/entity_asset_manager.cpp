/*
 * Hands out pooled entities and gives them models, which arrive later through a load callback.
 * Both load methods first attach the component that keeps the asset's record, then let `LoadInto`
 * start the load. The callback refers to that record and to the entity, and the load's handle sits
 * in the same record, so detaching the component or erasing the record ends the load as well.
 */
#include "entities/entity_asset_manager.h"

#include "core/logging/debug.h"
#include "entities/asset_components.h"
#include "entities/entity_ref.h"
#include "platform/scenes/type.h"

namespace Pellix {

using Vantor::EntityAsset;
using Vantor::PrimaryAssetComponent;
using Vantor::SecondaryAssetsComponent;

Entity& EntityAssetManager::CreateEntity() {
  Entity& entity = *entities_.GetFromPool();
  // A reused object keeps its number; only an object that has none yet takes the next one,
  // beginning with 0.
  if (entity.id_ < 0) entity.id_ = next_id_++;
  // Incremented before use, so the first entity gets 1 and 0 remains the empty id. The new value
  // is also what makes handles to the object's former entity read as null.
  last_instance_id_.Value++;
  entity.instance_id_ = last_instance_id_;
  entity.EnterCurrentSim();
  return entity;
}

void EntityAssetManager::LoadAndInstantiatePrimaryAsset(Entity& entity, std::string_view asset_name,
                                                        OnInstantiated on_complete) {
  LoadInto(entity.Attach<PrimaryAssetComponent>().asset_, entity, asset_name,
           std::move(on_complete));
}

void EntityAssetManager::LoadAndInstantiateSecondaryAsset(Entity& entity, std::string_view key,
                                                          std::string_view asset_name,
                                                          OnInstantiated on_complete) {
  auto& assets = entity.GetOrAttach<SecondaryAssetsComponent>().assets_;
  const auto [asset, is_new] = assets.try_emplace(std::string(key));
  if (!is_new) {
    throw ArgumentException(Format("Entity {0} already has a secondary asset \"{1}\"",
                                   std::to_string(entity.GetId()), key));
  }
  // The callback keeps a reference to this element, so the container must leave its elements in
  // place when other keys are added.
  LoadInto(asset->second, entity, asset_name, std::move(on_complete));
}

void EntityAssetManager::LoadInto(EntityAsset& place, Entity& entity, std::string_view asset_name,
                                  OnInstantiated on_complete) {
  place.Name = asset_name;
  // `place` owns the handle, so the callback only runs while `place` and `entity` exist.
  place.Handle =
      Load(asset_name,
           [&place, &entity, on_complete = std::move(on_complete)](const Ref<EngineObject>& asset) {
             if (const auto blueprint = As<SceneObject>(asset)) {
               place.Object = SceneObject::Copy(blueprint);
             } else {
               if (asset) {
                 Debug::LogWarningFormat("AssetComponent expected SceneObject but received {0}",
                                         Type::Of(*asset).GetShortName());
               }
               place.Object = SceneObject::CreateCube();
               place.Object->SetName(Format("Failed to load {0}", place.Name));
               place.Handle = {};
             }
             // The copy and the cube both get the reference, and before `on_complete` runs, so
             // `EntityRef::FindOwner` already works there.
             place.Object->Add<EntityRef>(&entity);
             if (on_complete) on_complete(asset != nullptr, entity);
           });
}

void EntityAssetManager::DestroyAndUnloadPrimaryAsset(Entity& entity) {
  entity.Detach<PrimaryAssetComponent>();
}

void EntityAssetManager::DestroyAndUnloadSecondaryAsset(Entity& entity, std::string_view key) {
  auto* component = entity.Get<SecondaryAssetsComponent>();
  if (!component) return;
  const auto asset = component->assets_.find(key);
  if (asset != component->assets_.end()) component->assets_.erase(asset);
  // The component goes with its last asset; the next load attaches one again through
  // `GetOrAttach`. An unknown key leaves the other assets alone.
  if (component->assets_.empty()) entity.Detach<SecondaryAssetsComponent>();
}

}  // namespace Pellix
