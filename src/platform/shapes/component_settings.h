#pragma once

namespace Pellix::inline Platform {

/// Lets blueprints have colliders.
void RegisterShapeComponents();

}  // namespace Pellix::inline Platform
