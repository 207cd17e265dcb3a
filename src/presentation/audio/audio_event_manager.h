#pragma once

#include <string>
#include <string_view>

#include "game/event_observers.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// The one place where the game's events become sound. The game names sounds by their rows in the
/// sheet `Audio`.
class AudioEventManager {
 public:
  AudioEventManager();
  AudioEventManager(const AudioEventManager&) = delete;
  AudioEventManager& operator=(const AudioEventManager&) = delete;
  /// Leaves silence, at the usual pitch.
  ~AudioEventManager();

  /// Its name in the banks. Empty, with a warning, if the content has none.
  static std::string_view GetSoundEventName(std::string_view audio_uid);
  static void PostPlayEvent(std::string_view audio_uid, const Ref<SceneObject>& parent = nullptr);
  static void PostStopEvent(std::string_view audio_uid);
  /// While the battle stands still. Music plays on, and what begins meanwhile is heard.
  static void HoldEffects();
  static void ReleaseEffects();

 private:
  void ObserveVolumes();
  void PostMusicSwitchEvent(std::string_view audio_uid);
  void PlayMusicOfState();
  void OnTimeSlowStarted(float time_scale);

  std::string playing_music_;
  EventObservers events_;
};

}  // namespace Vantor
