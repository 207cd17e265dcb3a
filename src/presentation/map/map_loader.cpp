#include "presentation/map/map_loader.h"

#include <algorithm>

#include "ai/behavior_trees/behavior_tree_loader.h"
#include "camera_input/camera_manager.h"
#include "combat/projectiles/projectile_manager.h"
#include "content/configs/settings.h"
#include "content/schema/map_sheets.h"
#include "content/schema/world_sheets.h"
#include "core/logging/debug.h"
#include "entities/map/shared_map.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "loaders/map_database.h"
#include "loaders/map_database_loader.h"
#include "network/replication/network_manager.h"
#include "network/replication/network_utils.h"
#include "platform/device/system_info.h"
#include "platform/scenes/asset.h"
#include "player_meta/player_meta_utils.h"
#include "presentation/audio/audio_manager.h"
#include "presentation/bodies/character_view_event_listener.h"
#include "presentation/map/map_assets_view_loader.h"
#include "presentation/map/map_lighting_loader.h"
#include "presentation/map/map_loader_utils.h"
#include "presentation/vfx_manager.h"
#include "script/script.h"
#include "script/script_manager.h"
#include "script/script_utils.h"
#include "teams/character_utils.h"

namespace Vantor {

/// A device with little memory can't hold both a map and the menus.
static bool CanPreloadMapAssets() {
  return !Settings::GetInstance().IsViewDisabled &&
         SystemInfo::GetSystemMemoryMb() >=
             GameUtils::GetGameConstantAsInt("MINIMUM_MEMORY_FOR_MAP_PRELOADING");
}

/// Whether the script has rules that several levels share. Such a script's object has no model.
static bool HoldsLevelRules(std::string_view script_id) {
  using Columns = DynamicObjectsColumnId;
  return std::ranges::any_of(
      Service::GetContentDatabase().GetRows(SheetId::DynamicObjects), [&](const Row& object) {
        return object.GetString(Columns::AssetName, "").empty() &&
               ScriptUtils::GetScriptId(object.GetUid(), Columns::ScriptComponentDataUid) ==
                   script_id;
      });
}

MapLoader::MapLoader() = default;
MapLoader::~MapLoader() = default;

// The map

void MapLoader::UseMap(std::string_view map_uid) {
  if (database_ && map_uid == map_uid_) return;
  DisposePreloaders();
  map_uid_ = map_uid;
  database_ = std::make_unique<MapDatabaseLoader>();
}

void MapLoader::BeginPreload(std::string_view map_uid) {
  if (map_uid.empty()) return Debug::LogError("No map CMS ID");
  UseMap(map_uid);
  database_->LoadMap(map_uid, [this](const MapDatabase* map) {
    if (map && CanPreloadMapAssets()) LoadArtAndLight();
  });
}

void MapLoader::DisposePreloaders() {
  art_.reset();
  lighting_.reset();
  database_.reset();
}

void MapLoader::DisposeMapDbPreloader() { database_.reset(); }

void MapLoader::LoadMapAndSimAssets(std::string_view map_uid, std::string_view override_script_id,
                                    std::function<void(bool)> on_done) {
  UseMap(map_uid);
  on_sim_loaded_ = std::move(on_done);
  database_->LoadMap(map_uid, [this, script = std::string(override_script_id)](
                                  const MapDatabase* map) { OnMapDatabaseLoaded(map, script); });
}

void MapLoader::OnMapDatabaseLoaded(const MapDatabase* map, std::string_view override_script_id) {
  if (!map || !Debug::Guard([&] { LoadMapIntoSims(*map, override_script_id); })) {
    return std::exchange(on_sim_loaded_, nullptr)(false);
  }
  BeginPhase(PreloadType::Sim);
}

void MapLoader::LoadMapIntoSims(const MapDatabase& map, std::string_view override_script_id) {
  MapLoaderUtils::LoadAssetSimData(map);
  Service::RequestSimCallback([&] {
    if (NetworkUtils::NeedsSim()) MapLoaderUtils::LoadSimMap(map, override_script_id);
  });
  MapLoaderUtils::LoadCameraPoints(map, GameService::Get().CameraManager->MainWorldCamera);

  level_script_id_ = MapLoaderUtils::GetLevelScriptId(map, override_script_id);
  has_level_script_ = !level_script_id_.empty();
  RegisterScript(level_script_id_);
  for (const LevelObject& object : map.GetLevelObjects()) {
    RegisterDynamicObject(object.DynamicObjectUid);
  }
  for (const Row& script : map.GetContent().GetRows(MapSheetId::Scripts)) {
    RegisterScript(script.GetUid());
  }
}

void MapLoader::LoadArtAndLight() {
  // Loads again what the preload could not load.
  if (lighting_ && lighting_->HasFailed()) lighting_.reset();
  if (art_ && art_->HasFailed()) art_.reset();
  if (!lighting_) lighting_ = std::make_unique<MapLightingLoader>(map_uid_);
  if (!art_) art_ = std::make_unique<MapAssetsViewLoader>(*database_->GetMap(), map_uid_);
}

/// Null in a new player's first missions, whose sounds came with the program.
static AudioManager* GetAwaitedAudio() {
  return PlayerMetaUtils::HasCompletedFue() ? GameService::Get().AudioManager.Get() : nullptr;
}

void MapLoader::LoadViewAssets(std::function<void()> on_view_ready) {
  on_view_ready_ = std::move(on_view_ready);
  BeginPhase(PreloadType::View);
  LoadArtAndLight();
  lighting_->NotifyWhenReady([this] { CheckViewReady(); });
  art_->NotifyWhenReady([this] { CheckViewReady(); });
  if (AudioManager* audio = GetAwaitedAudio()) {
    audio->WaitForMainAudio([weak = weak_from_this()] {
      if (const std::shared_ptr<MapLoader> loader = weak.lock()) loader->CheckViewReady();
    });
  }
}

void MapLoader::CheckViewReady() {
  if (!on_view_ready_ || !art_->IsLoaded() || !lighting_->IsLoaded()) return;
  if (const AudioManager* audio = GetAwaitedAudio(); audio && !audio->IsMainAudioLoaded()) return;
  // The battle must start even if this fails.
  Debug::Guard([this] {
    art_->Show();
    lighting_->Apply(art_->GetMapRoot());
  });
  database_.reset();
  std::exchange(on_view_ready_, nullptr)();
}

void MapLoader::UnloadCurrentMap() {
  preload_type_ = PreloadType::Inactive;
  on_sim_loaded_ = nullptr;
  on_view_ready_ = nullptr;
  DisposePreloaders();
  script_files_.clear();
  loaded_assets_.clear();
  GameService::Get().CameraManager->MainWorldCamera.ClearControlPoints();
  GameService::Get().Map->UnloadSharedMap();
  Service::RequestSimCallback([] { GameService::GetSim().Map.Reset(); });
}

// Loading in phases and passes

void MapLoader::BeginPhase(PreloadType type) {
  preload_type_ = type;
  num_preload_attempts_ = 0;
  RunPass();
}

void MapLoader::RunPass() {
  // Loads that finish at once must not end the pass before all have begun.
  const OnLoadDone on_all_begun = CountLoad();
  preload_type_ == PreloadType::Sim ? PreloadSimAssets() : PreloadViewAssets();
  on_all_begun();
}

MapLoader::OnLoadDone MapLoader::CountLoad() {
  num_async_loads_remain_++;
  return [weak = weak_from_this()] {
    const std::shared_ptr<MapLoader> loader = weak.lock();
    if (loader && --loader->num_async_loads_remain_ == 0) loader->CheckPreloadDone();
  };
}

void MapLoader::CheckPreloadDone() {
  if (preload_type_ == PreloadType::Inactive) return;
  const bool is_sim = preload_type_ == PreloadType::Sim;
  const bool is_all_loaded = is_sim ? scripts_.IsEmpty() && behaviors_.IsEmpty()
                                    : effects_.IsEmpty() && assets_.IsEmpty() &&
                                          characters_.IsEmpty() && projectiles_.IsEmpty();
  if (!is_all_loaded) {
    if (num_preload_attempts_++ < MAX_PRELOAD_ATTEMPTS) return RunPass();
    Debug::LogError("Maximum preload attempts reached. Failing load.");
  }
  preload_type_ = PreloadType::Inactive;
  if (!is_sim) return;

  script_files_.clear();
  // The level script decides who wins, so a battle can't do without it.
  if (!has_level_script_) Debug::LogErrorFormat("Map {0} has no level script to run", map_uid_);
  std::exchange(on_sim_loaded_, nullptr)(has_level_script_);
}

void MapLoader::PreloadSimAssets() {
  for (const std::string_view script_id : scripts_.Take()) LoadScript(script_id);
  for (const std::string_view behavior_id : behaviors_.Take()) {
    const SimScope scope(NetworkManager::IsAuthoritativeSim(false));
    GameService::GetSim().BehaviorLoader->LoadBehavior(
        behavior_id, [on_done = CountLoad()](const auto&) { on_done(); });
  }
}

void MapLoader::LoadScript(std::string_view script_id) {
  if (Service::GetScriptManager()->GetScriptContentDatabase(script_id)) {
    return PreloadScript(script_id);
  }
  const auto on_loaded = [this, script_id, on_done = CountLoad()](const Ref<EngineObject>& asset) {
    const auto file = As<TextAsset>(asset);
    if (file &&
        Service::GetScriptManager()->LoadScriptContentDatabase(script_id, file->CopyBytes())) {
      PreloadScript(script_id);
    } else {
      Debug::LogErrorFormat("A script asset failed to preload - {0}", script_id);
      OnScriptBroken(script_id);
    }
    on_done();
  };
  script_files_.push_back(
      Service::GetAssets().Load(ScriptUtils::AddScriptToManifest(script_id), on_loaded));
}

void MapLoader::PreloadScript(std::string_view script_id) {
  const std::shared_ptr<Script> script = Script::Create();
  const bool is_whole = script->Deserialize(
      Service::GetScriptManager()->GetScriptContentDatabase(script_id), script_id);
  if (!is_whole) OnScriptBroken(script_id);
  script->Preload();
}

void MapLoader::OnScriptBroken(std::string_view script_id) {
  if (script_id == level_script_id_ || HoldsLevelRules(script_id)) has_level_script_ = false;
}

void MapLoader::PreloadViewAssets() {
  const ContentDatabase& content = Service::GetContentDatabase();
  for (const std::string_view effect : effects_.Take()) {
    GameService::GetView().VFXManager->PreloadVFX(GetVfxAction(effect), effect,
                                                  [on_done = CountLoad()](bool) { on_done(); });
  }
  for (const std::string_view asset : assets_.Take()) LoadAsset(asset);
  for (const std::string_view character : characters_.Take()) {
    GameService::GetView().CharacterViewEventListener->GetCharacterPools().Preload(
        character, GetCharacterCopies(character), CountLoad());
  }
  for (const std::string_view projectile : projectiles_.Take()) {
    // `Preload` prepares a kind only in its first battle, but each battle needs the art.
    LoadAsset(content.GetString(projectile, ProjectilesColumnId::ProjectileAssetName, ""));
    GameService::Get().ProjectileManager->Preload(projectile,
                                                  [on_done = CountLoad()](bool) { on_done(); });
  }
}

void MapLoader::LoadAsset(std::string_view asset_name) {
  if (asset_name.empty()) return;
  loaded_assets_.push_back(Service::GetAssets().Load(
      asset_name, [on_done = CountLoad()](const Ref<EngineObject>&) { on_done(); }));
}

}  // namespace Vantor
