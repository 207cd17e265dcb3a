#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset_manager.h"
#include "core/vantor.h"
#include "presentation/map/battle_needs.h"

namespace Vantor {

class MapAssetsViewLoader;
class MapDatabase;
class MapDatabaseLoader;
class MapLightingLoader;

/// Loads one battle: first its map into the simulations, with their scripts and behaviour trees,
/// then the art, effects and sounds. Must be held by a `std::shared_ptr`, and be called between
/// the steps of the simulations.
class MapLoader final : public BattleNeeds, public std::enable_shared_from_this<MapLoader> {
 public:
  /// How often loaded assets may request further ones.
  static constexpr int MAX_PRELOAD_ATTEMPTS = 5;

  MapLoader();
  ~MapLoader();

  // To be called only before the battle, while the player is still in a menu. Nothing is shown.

  /// Begins to load a map. `map_uid`: a row of the sheet `Maps`. Loads for another map are dropped.
  void BeginPreload(std::string_view map_uid);

  // For the battle itself. Each callback runs at most once, perhaps within the call.

  /// `on_done` gets false, with the reason in the log, if the map or a script with the level's
  /// rules is missing or broken. The battle does without anything else that is missing.
  void LoadMapAndSimAssets(std::string_view map_uid, std::string_view override_script_id,
                           std::function<void(bool is_loaded)> on_done);
  /// To be called once `LoadMapAndSimAssets` has succeeded. `on_view_ready` only waits for the
  /// map's art and light, and for the main sounds if the battle needs them. Failed loads count as
  /// done.
  void LoadViewAssets(std::function<void()> on_view_ready);
  void CancelLoadViewAssetsCallback() { on_view_ready_ = nullptr; }
  /// To be called instead of `LoadViewAssets` if there is no view.
  void DisposeMapDbPreloader();

  /// Ends loading without any callback, and removes the map from both simulations and the scene.
  void UnloadCurrentMap();

 private:
  enum class PreloadType { Inactive, Sim, View };
  using OnLoadDone = std::function<void()>;

  void UseMap(std::string_view map_uid);
  void DisposePreloaders();
  void LoadArtAndLight();
  void OnMapDatabaseLoaded(const MapDatabase* map, std::string_view override_script_id);
  /// Also registers the scripts and objects that the map names.
  void LoadMapIntoSims(const MapDatabase& map, std::string_view override_script_id);
  void CheckViewReady();

  // A phase loads its assets in passes, since loaded assets may register more for the next pass.
  void BeginPhase(PreloadType type);
  void RunPass();
  void PreloadSimAssets();
  void PreloadViewAssets();
  /// Counts a load: the pass waits until the returned function is called. The function may outlive
  /// the loader.
  OnLoadDone CountLoad();
  void CheckPreloadDone();

  void LoadScript(std::string_view script_id);
  void PreloadScript(std::string_view script_id);
  /// Fails the load only if the level needs the script; the battle does without others.
  void OnScriptBroken(std::string_view script_id);
  void LoadAsset(std::string_view asset_name);

  std::string map_uid_;
  std::unique_ptr<MapDatabaseLoader> database_;
  std::unique_ptr<MapAssetsViewLoader> art_;
  std::unique_ptr<MapLightingLoader> lighting_;
  std::string level_script_id_;
  bool has_level_script_ = false;  // Also false if a script with the level's rules is broken.
  std::function<void(bool)> on_sim_loaded_;
  std::function<void()> on_view_ready_;

  PreloadType preload_type_ = PreloadType::Inactive;
  int num_async_loads_remain_ = 0;
  int num_preload_attempts_ = 0;
  std::vector<AssetHandle> script_files_;
  std::vector<AssetHandle> loaded_assets_;
};

}  // namespace Vantor
