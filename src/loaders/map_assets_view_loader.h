#pragma once

#include <vector>

#include "assets/asset_manager.h"
#include "core/vantor.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

class MapDatabase;

/// Puts the art of a map into the scene, where it stays for as long as this object lives. What
/// cannot be had is left out; the asset manager says what.
class MapAssetsViewLoader {
 public:
  static constexpr const char* MAP_ROOT_NAME = "LevelRoot";

  /// `map` is lent for the call; `map_uid` names it in the log.
  MapAssetsViewLoader(const MapDatabase& map, std::string_view map_uid);
  MapAssetsViewLoader(const MapAssetsViewLoader&) = delete;
  MapAssetsViewLoader& operator=(const MapAssetsViewLoader&) = delete;
  ~MapAssetsViewLoader() { Destroy(root_); }

  /// Whether all of it is there or has failed.
  bool IsLoaded() const { return is_loaded_; }

 private:
  Ref<SceneObject> root_;
  std::vector<AssetHandle> assets_;
  bool is_loaded_ = false;
};

}  // namespace Vantor
