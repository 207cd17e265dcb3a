#pragma once

#include "platform/rendering/back_end.h"

namespace Pellix::inline Platform {

class Light;

/// The part of the world that the shadow map of a camera's view covers.
struct ShadowBox {
  /// From the world into the shadow map.
  Matrix4 Projection;
  /// The box's size along the light, in world units.
  float Length;
};

ShadowBox FitShadows(const Camera& camera, const Light& sun, int map_size);

/// All `ViewValues` except those for shadows. `sun` may be null.
ViewValues GetViewValues(const Camera& camera, const Light* sun);

}  // namespace Pellix::inline Platform
