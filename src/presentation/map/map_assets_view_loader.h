#pragma once

#include <vector>

#include "assets/asset_manager.h"
#include "core/vantor.h"
#include "platform/scenes/scene_object.h"
#include "presentation/map/map_auxilliary_loader_base.h"

namespace Vantor {

class MapDatabase;

/// Adds the art of a map to the scene, hidden until `Show`, and removes it when destroyed. Art that
/// can't be loaded is left out; the asset manager logs it.
class MapAssetsViewLoader final : public MapAuxilliaryLoaderBase {
 public:
  static constexpr const char* MAP_PRELOAD_ROOT_NAME = "LevelPreload";
  static constexpr const char* MAP_ROOT_NAME = "LevelRoot";

  /// `map` is only used during the call; `map_uid` names it in the log.
  MapAssetsViewLoader(const MapDatabase& map, std::string_view map_uid);
  ~MapAssetsViewLoader() { Destroy(root_); }

  /// To be called once the art is loaded.
  void Show();
  const Ref<SceneObject>& GetMapRoot() const { return root_; }

 private:
  Ref<SceneObject> root_;
  std::vector<AssetHandle> assets_;
};

}  // namespace Vantor
