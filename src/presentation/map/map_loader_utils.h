#pragma once

#include <string_view>

namespace Vantor {

class MainCamera;
class MapDatabase;

/// Builds what the simulations play on from a map's database, of which nothing is kept. What makes
/// no sense in it is left out with a warning.
class MapLoaderUtils {
 public:
  /// The row of the sheet `Metadata` that counts.
  static constexpr std::string_view DEFAULT_LEVELSCRIPT_UID = "0";

  /// Gives the `SharedMap` the colliders of the map's art, in place of those that it had.
  static void LoadAssetSimData(const MapDatabase& map);
  /// Gives the current simulation a new `SimMap`, and fills it.
  static void LoadSimMap(const MapDatabase& map, std::string_view override_script_id);

  /// Tells the camera where the map's ends are, and its outline.
  static void LoadCameraPoints(const MapDatabase& map, MainCamera& camera);
  /// The map's own unless there is another; empty if neither.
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
