#pragma once

namespace Pellix::inline Platform {

/// Lets blueprints have sounds.
void RegisterAudioComponents();

}  // namespace Pellix::inline Platform
