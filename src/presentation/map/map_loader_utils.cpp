/*
 * Copies the rows of a map database into the places where the game uses them. Scenery colliders go
 * to the `SharedMap`, scripts, places, node networks and spawn data to a fresh `SimMap`, and
 * control points to the camera. The level objects are read twice: static ones become colliders,
 * dynamic ones spawn data. `LoadSimMap` must create the map before its other steps, since they all
 * reach it through `GetSimMap`.
 */
#include "presentation/map/map_loader_utils.h"

#include <algorithm>
#include <array>

#include "camera_input/main_camera.h"
#include "content/schema/map_sheets.h"
#include "core/logging/debug.h"
#include "entities/map/collider_sim_loader.h"
#include "entities/map/shared_map.h"
#include "entities/map/sim_map.h"
#include "game/game_service.h"
#include "loaders/map_database.h"
#include "loaders/node_network_reader.h"

namespace Vantor {
namespace {

// Dereferences the current simulation's map, so `CreateSimMap` must have run before.
SimMap& GetSimMap() { return *GameService::GetSim().Map; }

/// The number of points is that of the shortest of the three lists. `name` is for the log.
template <class Columns>
std::vector<Vector3> ReadPoints(const Row& row, std::string_view name) {
  const auto x = row.GetFloatArray(Columns::PosX);
  const auto y = row.GetFloatArray(Columns::PosY);
  const auto z = row.GetFloatArray(Columns::PosZ);
  // The overload for initializer lists returns copies, so both values outlive the temporary list.
  // Sizes 4, 3 and 3 give a count of 3, and the fourth x is ignored with a warning.
  const auto [count, longest] = std::minmax({x.size(), y.size(), z.size()});
  if (count != longest) {
    Debug::LogWarningFormat("{0} length mismatch {1},{2},{3}, ignoring values past {4}", name,
                            x.size(), y.size(), z.size(), count);
  }
  std::vector<Vector3> points;
  for (size_t i = 0; i < count; i++) points.push_back({x[i], y[i], z[i]});
  return points;
}

/// Loads places that consist of a list of points.
template <class Columns, class Place>
void LoadPlaces(const MapDatabase& map, MapSheetId sheet, MapPlaces<Place>& places) {
  for (const Row& row : map.GetContent().GetRows(sheet)) {
    const std::vector<Vector3> points = ReadPoints<Columns>(row, row.GetUid());
    // Checks all points of a row together, so a single unusable number drops the whole place and
    // not just that point.
    if (!MapDatabase::CheckNumbers(sheet, row, points)) continue;
    places.Add(row.GetUid(), points, map.FindScript(row.GetUid()));
  }
}

}  // namespace

void MapLoaderUtils::LoadAssetSimData(const MapDatabase& map) {
  SharedMap& shared = *GameService::Get().Map;
  // Comes first so that the colliders of the previous map don't remain beside the new ones, even
  // if this map has no art.
  shared.UnloadSharedMap();
  for (const LevelObject& object : map.GetLevelObjects()) {
    // `LoadDynamicObjects` handles these. Without the skip, an object that is spawned later would
    // also leave a fixed collider here.
    if (object.IsDynamic()) continue;
    ColliderSimLoader::LoadCollider(object.AssetName, object.Position, object.Rotation,
                                    shared.GetColliderManager());
  }
}

void MapLoaderUtils::LoadSimMap(const MapDatabase& map, std::string_view override_script_id) {
  CreateSimMap();
  // The level script is handed over while the map is still empty, so anything that it does within
  // this call finds no places yet.
  GetSimMap().RunLevelScript(GetLevelScriptId(map, override_script_id));
  LoadActionPoints(map);
  LoadTriggerZones(map);
  LoadWaypoints(map);
  LoadNodeNetworks(map);
  LoadDynamicObjects(map);
}

std::string_view MapLoaderUtils::GetLevelScriptId(const MapDatabase& map,
                                                  std::string_view override_script_id) {
  // The result is a view into the caller's text or the map's content, so it must be used while its
  // source is alive.
  if (!override_script_id.empty()) return override_script_id;
  return map.GetContent().GetString(DEFAULT_LEVELSCRIPT_UID, MetadataColumnId::Script, "");
}

void MapLoaderUtils::LoadCameraPoints(const MapDatabase& map, MainCamera& camera) {
  std::vector<Vector3> ends;
  for (const Row& row : map.GetContent().GetRows(MapSheetId::CamRefs)) {
    ends.push_back(ReadPosition<CamRefColumnId>(row));
  }
  // Without a row the camera gets an empty boundary. Of several rows just the first counts.
  const auto& outlines = map.GetContent().GetRows(MapSheetId::CamBounds);
  if (outlines.size() > 1) {
    Debug::LogWarningFormat("CamBounds has {0} rows, expected at most 1, ignoring extra rows",
                            outlines.size());
  }
  camera.SetControlPoints(std::move(ends), outlines.empty() ? std::vector<Vector3>()
                                                            : ReadPoints<CamBoundColumnId>(
                                                                  outlines.front(), "CamBounds"));
}

// A map that is still present causes a warning but doesn't stop the load: `Create` is called
// either way.
void MapLoaderUtils::CreateSimMap() {
  auto& map = GameService::GetSim().Map;
  if (map) Debug::LogWarning("Loading a map without first unloading the previous one");
  map.Create();
}

void MapLoaderUtils::LoadActionPoints(const MapDatabase& map) {
  for (const Row& row : map.GetContent().GetRows(MapSheetId::SpawnPoints)) {
    const Vector3 position = ReadPosition<ActionPointColumnId>(row);
    const Vector3 rotation = ReadRotation<ActionPointColumnId>(row);
    // Position and rotation are checked together, so a point with a valid position but an unusable
    // angle is left out too.
    if (!MapDatabase::CheckNumbers(MapSheetId::SpawnPoints, row, std::array{position, rotation})) {
      continue;
    }
    GetSimMap().GetActionPointManager().Add(row.GetUid(), position, rotation,
                                            map.FindScript(row.GetUid()));
  }
}

void MapLoaderUtils::LoadTriggerZones(const MapDatabase& map) {
  LoadPlaces<TriggerZoneColumnId>(map, MapSheetId::TriggerZones,
                                  GetSimMap().GetTriggerZoneManager());
}

void MapLoaderUtils::LoadWaypoints(const MapDatabase& map) {
  LoadPlaces<WaypointColumnId>(map, MapSheetId::Waypoints, GetSimMap().GetWaypointSetManager());
}

void MapLoaderUtils::LoadNodeNetworks(const MapDatabase& map) {
  // Networks are collected first and handed over in one call, which also happens when the map has
  // none.
  std::vector<std::unique_ptr<NodeNetwork>> networks;
  for (const Row& row : map.GetContent().GetRows(MapSheetId::Networks)) {
    // Gets the whole content besides the row, because the tags of links come from a sheet of their
    // own. A null result leaves out just this network.
    if (auto network = ReadNodeNetwork(map.GetContent(), row)) {
      networks.push_back(std::move(network));
    }
  }
  GetSimMap().GetNodeNetworkManager().SetNetworks(std::move(networks));
}

void MapLoaderUtils::LoadDynamicObjects(const MapDatabase& map) {
  for (const LevelObject& object : map.GetLevelObjects()) {
    if (!object.IsDynamic()) continue;
    // Records what to spawn and creates no entity here. The uid is that of the dynamic type, not
    // of the row: an object named keg is added as `obj_keg` if that type lists keg.
    GetSimMap().GetDynamicObjectManager().AddSpawnData(
        {object.DynamicObjectUid, object.Name, object.Position, object.Rotation});
  }
}

}  // namespace Vantor
