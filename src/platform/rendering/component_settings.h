#pragma once

namespace Pellix::inline Platform {

/// Lets blueprints have renderers, cameras and lights.
void RegisterRenderingComponents();

}  // namespace Pellix::inline Platform
