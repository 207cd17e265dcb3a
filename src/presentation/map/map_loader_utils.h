#pragma once

#include <string_view>

namespace Vantor {

class MainCamera;
class MapDatabase;

/// Loads a map from its database into the simulations and the camera, which keep no references to
/// the database. Invalid places are left out and logged.
class MapLoaderUtils {
 public:
  /// The row of the sheet `Metadata` that names the map's level script.
  static constexpr std::string_view DEFAULT_LEVELSCRIPT_UID = "0";

  /// Replaces the colliders of the `SharedMap` by those of the map's art.
  static void LoadAssetSimData(const MapDatabase& map);
  /// Gives the current simulation a new `SimMap`, and fills it.
  static void LoadSimMap(const MapDatabase& map, std::string_view override_script_id);

  /// Gives the camera the map's ends, and the boundary that it stays in.
  static void LoadCameraPoints(const MapDatabase& map, MainCamera& camera);
  /// `override_script_id`, or if that is empty the map's own script; empty if it has none.
  static std::string_view GetLevelScriptId(const MapDatabase& map,
                                           std::string_view override_script_id);

 private:
  static void CreateSimMap();
  static void LoadActionPoints(const MapDatabase& map);
  static void LoadTriggerZones(const MapDatabase& map);
  static void LoadWaypoints(const MapDatabase& map);
  static void LoadNodeNetworks(const MapDatabase& map);
  static void LoadDynamicObjects(const MapDatabase& map);
};

}  // namespace Vantor
