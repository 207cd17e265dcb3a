#pragma once

#include "platform/rendering/back_end.h"

namespace Pellix::inline Platform {

class Light;

/// The part of the world that a camera's shadow map covers.
struct ShadowBox {
  /// From world space into the shadow map's clip space.
  Matrix4 Projection;
  /// The box's size along the light, in world units.
  float Length;
};

ShadowBox FitShadows(const Camera& camera, const Light& sun, int map_size);

/// All `ViewValues` except those for shadows. `sun` may be null.
ViewValues GetViewValues(const Camera& camera, const Light* sun);

}  // namespace Pellix::inline Platform
