#pragma once

namespace Pellix::inline Platform {

/// Lets blueprints have renderers, cameras, lights and colliders.
void RegisterRenderingComponents();

}  // namespace Pellix::inline Platform
