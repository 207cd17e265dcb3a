#pragma once

namespace Pellix::inline Platform {

/// Lets blueprints have particles and trails.
void RegisterEffectComponents();

}  // namespace Pellix::inline Platform
