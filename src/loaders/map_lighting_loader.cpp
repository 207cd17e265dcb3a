#include "loaders/map_lighting_loader.h"

#include "camera_input/camera_manager.h"
#include "content/content_database.h"
#include "content/schema/missions_sheets.h"
#include "core/logging/debug.h"
#include "game/game_service.h"

namespace Vantor {

MapLightingLoader::MapLightingLoader(std::string_view map_uid) {
  const std::string_view name = RenderingManager::GetLightPackNameOfMap(map_uid);
  is_loaded_ = name.empty();
  if (is_loaded_) return;
  pack_ = GameService::GetView().RenderingManager->LoadLightPack(
      name, [this, uid = std::string(map_uid)](const Ref<SceneGIData>& pack) {
        is_loaded_ = true;
        Apply(pack, uid);
      });
}

void MapLightingLoader::Apply(const Ref<SceneGIData>& pack, std::string_view map_uid) {
  if (!pack) return Debug::LogErrorFormat("Light Pack failed to load for map: {0}", map_uid);
  const std::string_view map =
      Service::GetContentDatabase().GetString(map_uid, MapsColumnId::AssetName, "");
  if (!RenderingManager::ValidateLightPackCompatibility(*pack, map)) return;
  RenderingManager& rendering = *GameService::GetView().RenderingManager;
  rendering.ApplyLightPack(pack);
  rendering.ApplyPostEffects(*GameService::Get().CameraManager->MainWorldCamera.GetCam(), *pack);
}

}  // namespace Vantor
