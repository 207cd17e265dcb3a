#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset_manager.h"
#include "loaders/map_database.h"

namespace Vantor {

/// Loads the database of one map, and keeps it. If this is destroyed during a load, no callback
/// runs.
class MapDatabaseLoader {
 public:
  /// `map`: null, with the reason in the log, if it can't be loaded.
  using OnDone = std::function<void(const MapDatabase* map)>;

  /// `map_uid`: a row of the sheet `Maps`, the same in each call. Calls back at once if the map is
  /// loaded. After a failure the next call tries again.
  void LoadMap(std::string_view map_uid, OnDone on_done);

  const std::string& GetMapUid() const { return map_uid_; }
  const std::string& GetAssetName() const { return asset_name_; }
  /// Null until it is loaded.
  const MapDatabase* GetMap() const { return map_.get(); }

 private:
  void OnFileLoaded(const Ref<EngineObject>& asset);
  void Finish();

  std::string map_uid_;
  std::string asset_name_;
  AssetHandle file_;
  std::shared_ptr<const MapDatabase> map_;
  std::vector<OnDone> waiters_;
};

}  // namespace Vantor
