#pragma once

namespace Pellix::inline Platform {

/// Lets blueprints have box, sphere and capsule colliders.
void RegisterShapeComponents();

}  // namespace Pellix::inline Platform
