#include "presentation/map/map_assets_view_loader.h"

#include "camera_input/camera_layer.h"
#include "camera_input/camera_manager.h"
#include "camera_input/rendering/rendering_manager.h"
#include "core/logging/debug.h"
#include "core/utils/engine_utils.h"
#include "entities/entity_asset_manager.h"
#include "game/game_service.h"
#include "loaders/map_database.h"

namespace Vantor {

/// Adds the future parent of a piece of art, with the art's position, rotation and scale.
static Ref<SceneObject> AddPlace(SceneObject& root, const LevelObject& art,
                                 std::string_view map_uid) {
  const Ref<SceneObject> place = root.AddChild(art.Name.empty() ? art.Uid : art.Name);
  place->SetLayer(CameraLayer::WORLD);
  place->SetPosition(art.Position);
  place->SetEulerAngles(art.Rotation);
  place->SetLocalScale(art.Scale);
  if (art.Scale != Vector3::One()) {
    Debug::LogWarningFormat(
        "Debug assets ({0}) still present in map: {1}. Please remove debug assets before making a "
        "release build.",
        place->GetName(), map_uid);
  }
  return place;
}

MapAssetsViewLoader::MapAssetsViewLoader(const MapDatabase& map, std::string_view map_uid)
    : root_(SceneObject::Create(MAP_PRELOAD_ROOT_NAME)) {
  root_->SetActive(false);
  root_->SetLayer(CameraLayer::WORLD);
  std::vector<AssetManager::Order> orders;
  for (const LevelObject& art : map.GetLevelObjects()) {
    if (art.IsDynamic()) continue;
    const auto show = [this,
                       place = AddPlace(*root_, art, map_uid)](const Ref<EngineObject>& asset) {
      const Ref<SceneObject> blueprint = As<SceneObject>(asset);
      if (!blueprint) NoteFailure();
      if (!blueprint || !place) return;
      EngineUtils::SetLayerRecursively(SceneObject::Copy(blueprint, place), CameraLayer::WORLD,
                                       CameraLayer::WHITELISTED_CHANGEABLE_LAYERS);
    };
    orders.push_back({std::string(art.AssetName), show});
  }
  if (orders.empty()) {
    TriggerOnReady();
    return;
  }
  assets_ = Service::GetAssetManager().MultiLoad(std::move(orders), [this] { TriggerOnReady(); });
}

void MapAssetsViewLoader::Show() {
  root_->SetName(MAP_ROOT_NAME);
  root_->SetActive(true);
  const RenderingManager& rendering = *GameService::GetView().RenderingManager;
  rendering.OptimizeObjects(root_);
  rendering.OptimizeCameraSettings(*GameService::Get().CameraManager->MainWorldCamera.GetCam());
}

}  // namespace Vantor
