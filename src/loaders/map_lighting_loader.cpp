#include "loaders/map_lighting_loader.h"

#include "camera_input/scene_gi_data.h"
#include "camera_input/scene_gi_utils.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "content/schema/missions_sheets.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "entities/entity_asset_manager.h"
#include "platform/text/text.h"

namespace Vantor {

MapLightingLoader::MapLightingLoader(std::string_view map_uid) {
  const ContentDatabase& content = Service::GetContentDatabase();
  const std::string_view name =
      content.GetString(content.GetString(map_uid, MapsColumnId::LightPackUid, ""),
                        LightPacksColumnId::AssetName, "");
  is_loaded_ = name.empty();
  if (is_loaded_) return;
  asset_ = Service::GetAssetManager().Load(
      name, [this, uid = std::string(map_uid)](const Ref<EngineObject>& asset) {
        is_loaded_ = true;
        Apply(SceneGIData::Of(asset), uid);
      });
}

MapLightingLoader::~MapLightingLoader() {
  if (applied_) SceneGIUtils::Clear(*applied_);
}

void MapLightingLoader::Apply(const Ref<SceneGIData>& pack, std::string_view map_uid) {
  if (!pack) return Debug::LogErrorFormat("Light Pack failed to load for map: {0}", map_uid);
  const std::string_view map =
      Service::GetContentDatabase().GetString(map_uid, MapsColumnId::AssetName, "");
  if (pack->LevelName.empty()) {
    Debug::LogWarning("Lightpack does not have a level file association");
  } else if (!Text::EqualsIgnoreCase(pack->LevelName, map)) {
    return Debug::LogErrorFormat(
        "Lightpack is not compatible with the map: {0}. It was created for: {1} ", map,
        pack->LevelName);
  }
  applied_ = pack;
  SceneGIUtils::ApplyBundledSceneGIData(*pack);
}

}  // namespace Vantor
