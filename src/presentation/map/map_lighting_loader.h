#pragma once

#include <string>
#include <string_view>

#include "camera_input/rendering/rendering_manager.h"
#include "core/vantor.h"
#include "presentation/map/map_auxilliary_loader_base.h"

namespace Vantor {

/// Keeps the light pack of a map loaded. The loader also counts as done if there is no pack, or if
/// it can't be loaded.
class MapLightingLoader final : public MapAuxilliaryLoaderBase {
 public:
  /// `map_uid`: a row of the sheet `Maps`.
  explicit MapLightingLoader(std::string_view map_uid);

  /// To be called once loaded: the pack lights the scene until this is destroyed. `map_root` gets
  /// its lightmaps.
  void Apply(const Ref<SceneObject>& map_root) const;

 private:
  std::string map_uid_;
  LightPackHandle pack_;
};

}  // namespace Vantor
