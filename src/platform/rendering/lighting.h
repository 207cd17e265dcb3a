#pragma once

#include "platform/rendering/back_end.h"

namespace Pellix::inline Platform {

class Light;

/// The part of the world around a camera's picture in which shadows are worked out.
struct ShadowBox {
  /// From the world into the box, along the light.
  Matrix4 Projection;
  /// World units from the box's nearest to its furthest point.
  float Length;
};

ShadowBox FitShadows(const Camera& camera, const Light& sun, int map_size);

/// Everything but the shadows. `sun` may be null.
ViewValues GetViewValues(const Camera& camera, const Light* sun);

}  // namespace Pellix::inline Platform
