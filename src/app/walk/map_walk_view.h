#pragma once

#include <array>
#include <functional>
#include <vector>

#include "entities/movement/movement_systems.h"
#include "entities/movement/rotation_systems.h"
#include "entities/movement/vertical_motion.h"
#include "loaders/map_assets_view_loader.h"
#include "loaders/map_lighting_loader.h"

namespace Vantor {

class MapWalk;

/// Provisional: what the player sees and hears of a `MapWalk`. It stands in for the battle's set-up
/// of views, and shows nothing before all is loaded.
class MapWalkView {
 public:
  /// `walk` must be running, and is lent for the call.
  explicit MapWalkView(const MapWalk& walk);
  MapWalkView(const MapWalkView&) = delete;
  MapWalkView& operator=(const MapWalkView&) = delete;
  /// Leaves the bodies as it found them.
  ~MapWalkView();

  /// Switches the camera on and returns true, unless something still loads.
  bool TryShow();

 private:
  void LoadSounds(std::string_view map_uid);
  /// `on_shown` comes when its model stands where the body is.
  void AddBody(Entity& body, std::string_view asset_name, int layer,
               std::function<void(Entity&)> on_shown);
  void SetUpHero(Entity& hero);
  std::array<ViewSystem*, 3> GetSystems() { return {&movement_, &levitation_, &rotation_}; }

  MapAssetsViewLoader art_;
  MapLightingLoader lighting_;
  AssetHandle dust_;
  AssetHandle bank_asset_;
  Ref<SceneObject> bank_;
  Ref<SceneObject> camera_;
  std::vector<EntityHandle> bodies_;
  int loads_ = 0;  // That are under way, beside those of the two loaders.

  MovementViewSystem movement_;
  LevitationViewSystem levitation_;
  RotationViewSystem rotation_;
};

}  // namespace Vantor
