#include "loaders/map_database_loader.h"

#include <utility>

#include "assets/content_loading_utils.h"
#include "content/schema/missions_sheets.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "entities/entity_asset_manager.h"

namespace Vantor {

void MapDatabaseLoader::LoadMap(std::string_view map_uid, OnDone on_done) {
  if (map_) return on_done(map_.get());
  waiters_.push_back(std::move(on_done));
  if (waiters_.size() > 1) return;
  map_uid_ = map_uid;
  asset_name_ = Service::GetContentDatabase().GetString(map_uid, MapsColumnId::AssetName, "");
  if (asset_name_.empty()) {
    Debug::LogErrorFormat("Could not find an asset name for map {0}", map_uid);
    return Finish();
  }
  const auto file = ContentLoadingUtils::GetMapAssetPath(asset_name_);
  ContentLoadingUtils::AddBinaryToManifest(file);
  file_ = Service::GetAssetManager().Load(
      file.Name, [this](const Ref<EngineObject>& asset) { OnFileLoaded(asset); });
}

void MapDatabaseLoader::OnFileLoaded(const Ref<EngineObject>& asset) {
  if (const auto file = As<TextAsset>(asset)) {
    map_ = MapDatabase::Read(file->CopyBytes());
  }
  if (!map_) Debug::LogErrorFormat("Map {0} failed to load", map_uid_);
  file_ = {};
  Finish();
}

void MapDatabaseLoader::Finish() {
  // A callback may destroy this.
  const auto map = map_;
  Debug::GuardEach(std::exchange(waiters_, {}), map.get());
}

}  // namespace Vantor
