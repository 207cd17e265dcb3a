#include "presentation/bodies/dynamic_object_view_loader.h"

#include "camera_input/camera_layer.h"
#include "combat/destructibles/damageable_sim_component.h"
#include "combat/entity_utils.h"
#include "content/content_database.h"
#include "content/schema/world_sheets.h"
#include "core/logging/debug.h"
#include "core/utils/engine_utils.h"
#include "entities/asset_components.h"
#include "entities/characters/model_locator_component.h"
#include "entities/detach_families.h"
#include "entities/entity_asset_manager.h"
#include "entities/entity_create_info.h"
#include "entities/movement/location.h"
#include "presentation/animation/animation_system.h"
#include "presentation/bodies/damageable_view_component.h"

namespace Vantor {
namespace {

void SetUpModel(Entity& entity) {
  const auto& place = *entity.Get<LocationSimComponent>();
  const Ref<SceneObject> model = EntityUtils::GetEntitySceneObject(entity);
  model->SetName(place.GetSimObject()->GetName() + "_ViewObject");
  model->SetRotation(place.GetSimObject()->GetRotation());
  auto& location = entity.Attach<LocationViewComponent>();
  location.MoveTo(place.GetGroundPosition());
  location.SetHeightOffset(place.GetHeightOffset());
  entity.Attach<ModelLocatorComponent>().UpdateLocators(model);
  if (entity.Has<DamageableSimComponent>()) entity.Attach<DamageableViewComponent>().Initialize();
  AnimationEntityFactory::AddDynamicObjectAnimation(entity);
  EngineUtils::SetLayerRecursively(model, CameraLayer::WORLD);
}

void OnObjectModelLoaded(bool, Entity& entity) {
  // The battle waits for one of these events.
  const bool is_shown = Debug::Guard([&] { SetUpModel(entity); });
  SendClientEvent(
      is_shown ? EventId::DynamicObjectViewLoaded : EventId::DynamicObjectEmptyAssetLoaded, entity);
}

void SetUpObjectView(const EntityCreateInfo& info) {
  const std::string_view asset_name =
      Service::GetContentDatabase().GetString(info.Uid, DynamicObjectsColumnId::AssetName, "");
  // An earlier observer may have removed the object again.
  if (asset_name.empty() || !info.Entity->Has<LocationSimComponent>()) {
    return SendClientEvent(EventId::DynamicObjectEmptyAssetLoaded, *info.Entity);
  }
  const bool is_loading = Debug::Guard([&] {
    Service::GetAssetManager().LoadAndInstantiatePrimaryAsset(*info.Entity, asset_name,
                                                              OnObjectModelLoaded);
  });
  if (is_loading) return;
  info.Entity->Detach<PrimaryAssetComponent>();
  SendClientEvent(EventId::DynamicObjectEmptyAssetLoaded, *info.Entity);
}

void TearDownObjectView(Entity& entity) {
  // The battle must not keep waiting for a model that will never be loaded.
  if (entity.Has<PrimaryAssetComponent>() && !EntityUtils::GetEntitySceneObject(entity)) {
    SendClientEvent(EventId::DynamicObjectEmptyAssetLoaded, entity);
  }
  for (const SystemId id : {SystemId::LevitationView, SystemId::GravityView}) {
    EntityUtils::RemoveFromViewSystem(id, entity);
  }
  DetachFamilies<VFXAttachmentComponent, DamageableViewComponent, ModelLocatorComponent,
                 LocationViewComponent, AnimationComponentBase, PrimaryAssetComponent>(&entity);
}

}  // namespace

DynamicObjectViewLoader::DynamicObjectViewLoader() {
  events_.OnClient(EventId::DynamicObjectCreated, SetUpObjectView, EventPriority::AfterDefault);
  events_.OnClient(EventId::DynamicObjectDestroyed, TearDownObjectView);
}

}  // namespace Vantor
