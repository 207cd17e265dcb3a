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

/// Loads one battle: its map into the simulations with their scripts and trees, then what is to be
/// seen. Must be held by a `std::shared_ptr`, and be called between the steps of the simulations.
class MapLoader final : public BattleNeeds, public std::enable_shared_from_this<MapLoader> {
 public:
  /// How often what has been loaded may ask for more.
  static constexpr int MAX_PRELOAD_ATTEMPTS = 5;

  MapLoader();
  ~MapLoader();

  // Ahead of the battle only, while the player is still in a menu. Nothing of it shows.

  /// `map_uid`: a row of the sheet `Maps`. What was begun for another map is dropped.
  void BeginPreload(std::string_view map_uid);

  // The battle. Each callback comes once, perhaps within the call.

  /// `on_done` gets false, with the reason in the log, if the map or its level script cannot be
  /// had. Whatever else is missing, the battle does without.
  void LoadMapAndSimAssets(std::string_view map_uid, std::string_view override_script_id,
                           std::function<void(bool is_loaded)> on_done);
  /// After that. It is ready with the map's art and light; the rest may still be on its way.
  void LoadViewAssets(std::function<void()> on_view_ready);
  void CancelLoadViewAssetsCallback() { on_view_ready_ = nullptr; }
  /// Replaces `LoadViewAssets` if there is no view.
  void DisposeMapDbPreloader();

  /// Ends all loads, and takes the map out of both simulations and the scene.
  void UnloadCurrentMap();

 private:
  enum class PreloadType { Inactive, Sim, View };
  using OnLoadDone = std::function<void()>;

  void UseMap(std::string_view map_uid);
  void DisposePreloaders();
  void LoadArtAndLight();
  void OnMapDatabaseLoaded(const MapDatabase* map, std::string_view override_script_id);
  void CheckViewReady();

  // A pass loads all that waits for its phase, which may register more for the next pass.
  void BeginPhase(PreloadType type);
  void RunPass();
  void PreloadSimAssets();
  void PreloadViewAssets();
  /// The pass waits until the result has been called. That may outlive the loader.
  OnLoadDone CountLoad();
  void CheckPreloadDone();

  void LoadScript(std::string_view script_id);
  void PreloadScript(std::string_view script_id);
  /// Most scripts can be done without.
  void OnScriptBroken(std::string_view script_id);
  void LoadAsset(std::string_view asset_name);

  std::string map_uid_;
  std::unique_ptr<MapDatabaseLoader> database_;
  std::unique_ptr<MapAssetsViewLoader> art_;
  std::unique_ptr<MapLightingLoader> lighting_;
  std::string level_script_id_;
  bool has_level_script_ = false;  // False also if a script with its rules is broken.
  std::function<void(bool)> on_sim_loaded_;
  std::function<void()> on_view_ready_;

  PreloadType preload_type_ = PreloadType::Inactive;
  int num_async_loads_remain_ = 0;
  int num_preload_attempts_ = 0;
  std::vector<AssetHandle> script_files_;
  std::vector<AssetHandle> loaded_assets_;
};

}  // namespace Vantor
