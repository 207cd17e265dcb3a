#pragma once

namespace Pellix::inline Platform {

/// Lets blueprints have meshes, cameras and lights.
void RegisterRenderingComponents();

}  // namespace Pellix::inline Platform
