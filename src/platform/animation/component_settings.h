#pragma once

namespace Pellix::inline Platform {

/// Lets blueprints have animators, particles and trails.
void RegisterAnimationComponents();

}  // namespace Pellix::inline Platform
