#include "presentation/map/environment_object_mapping_utils.h"

#include "content/content_database.h"
#include "content/schema/missions_sheets.h"
#include "content/schema/world_sheets.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "match/running_battle.h"

namespace Vantor {

std::string_view EnvironmentObjectMappingUtils::GetObjectAssetNameForMap(
    std::string_view mapping_uid, std::string_view map_uid) {
  if (mapping_uid.empty() || map_uid.empty()) {
    Debug::LogErrorFormat(
        "EnvironmentObjectMappingUtils Invalid data envMappingUid:{0} mapUid:{1} contentDB:valid",
        mapping_uid, map_uid);
    return "";
  }
  const ContentDatabase& content = Service::GetContentDatabase();
  const Row& mapping = content.GetRow(SheetId::EnvironmentObjectMapping, mapping_uid);
  if (!mapping.Exists()) {
    Debug::LogErrorFormat("Environment mapping not found. ({0})", mapping_uid);
    return "";
  }
  const auto prefixes = mapping.GetStringArray(EnvironmentObjectMappingColumnId::MapAssetName);
  const auto assets = mapping.GetStringArray(EnvironmentObjectMappingColumnId::AssetName);
  if (prefixes.size() != assets.size()) {
    Debug::LogErrorFormat("Environment mapping doesn't have matching arrays ({0})", mapping_uid);
    return "";
  }
  const std::string_view map = content.GetString(map_uid, MapsColumnId::AssetName, "");
  for (size_t i = 0; i < prefixes.size(); i++) {
    if (map.starts_with(prefixes[i])) return assets[i];
  }
  return "";
}

std::string_view EnvironmentObjectMappingUtils::GetObjectAssetNameForCurrentMap(
    std::string_view mapping_uid) {
  const auto& battle = GameService::Get().Battle;
  return GetObjectAssetNameForMap(mapping_uid, battle ? battle->GetMapCmsId() : "");
}

}  // namespace Vantor
