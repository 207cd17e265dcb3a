#pragma once

#include <string>
#include <string_view>

#include "game/event_observers.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// Turns the game's events into sounds. The game names sounds by their rows in the sheet `Audio`.
class AudioEventManager {
 public:
  AudioEventManager();
  AudioEventManager(const AudioEventManager&) = delete;
  AudioEventManager& operator=(const AudioEventManager&) = delete;
  /// Stops all sounds, and resets the pitch.
  ~AudioEventManager();

  /// The sound's name in the banks. Empty, with a warning, if the content has none.
  static std::string_view GetSoundEventName(std::string_view audio_uid);
  static void PostPlayEvent(std::string_view audio_uid, const Ref<SceneObject>& parent = nullptr);
  static void PostStopEvent(std::string_view audio_uid);
  /// Pauses the sound effects that are playing, for a paused battle. Music continues, and effects
  /// that begin meanwhile are heard.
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
