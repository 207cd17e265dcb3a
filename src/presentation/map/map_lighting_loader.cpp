#include "presentation/map/map_lighting_loader.h"

#include "camera_input/camera_manager.h"
#include "content/content_database.h"
#include "content/schema/missions_sheets.h"
#include "core/logging/debug.h"
#include "game/game_service.h"

namespace Vantor {

MapLightingLoader::MapLightingLoader(std::string_view map_uid) : map_uid_(map_uid) {
  const std::string_view name = RenderingManager::GetLightPackNameOfMap(map_uid);
  if (name.empty()) {
    TriggerOnReady();
    return;
  }
  pack_ = GameService::GetView().RenderingManager->LoadLightPack(
      name, [this](const Ref<SceneGIData>& pack) {
        if (!pack) {
          NoteFailure();
          Debug::LogErrorFormat("Light Pack failed to load for map: {0}", map_uid_);
        }
        TriggerOnReady();
      });
}

void MapLightingLoader::Apply(const Ref<SceneObject>& map_root) const {
  const Ref<SceneGIData> pack = pack_.Get();
  const std::string_view map =
      Service::GetContentDatabase().GetString(map_uid_, MapsColumnId::AssetName, "");
  if (!pack || !RenderingManager::ValidateLightPackCompatibility(*pack, map)) return;
  RenderingManager& rendering = *GameService::GetView().RenderingManager;
  rendering.ApplyLightPack(pack, map_root);
  rendering.ApplyPostEffects(*GameService::Get().CameraManager->MainWorldCamera.GetCam(), *pack);
}

}  // namespace Vantor
