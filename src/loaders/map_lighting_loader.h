#pragma once

#include <string_view>

#include "camera_input/rendering/rendering_manager.h"

namespace Vantor {

/// Lights the scene with the light pack of a map, from when that is there until this object goes.
class MapLightingLoader {
 public:
  /// `map_uid`: a row of the sheet `Maps`.
  explicit MapLightingLoader(std::string_view map_uid);
  MapLightingLoader(const MapLightingLoader&) = delete;
  MapLightingLoader& operator=(const MapLightingLoader&) = delete;

  /// Also true for a map without a pack, and when the pack cannot be had, which is logged.
  bool IsLoaded() const { return is_loaded_; }

 private:
  static void Apply(const Ref<SceneGIData>& pack, std::string_view map_uid);

  LightPackHandle pack_;
  bool is_loaded_ = false;
};

}  // namespace Vantor
