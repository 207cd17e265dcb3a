#include "platform/audio/audio_listener.h"

#include <vector>

#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {

static std::vector<AudioListener*> listeners;  // The enabled ones.

void AudioListener::OnEnable() { listeners.push_back(this); }
void AudioListener::OnDisable() { std::erase(listeners, this); }

Affine AudioListener::GetEars() {
  return listeners.empty() ? Affine() : listeners.back()->GetObject()->GetWorld();
}

}  // namespace Pellix::inline Platform
