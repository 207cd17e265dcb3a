#pragma once

#include <string_view>

#include "platform/scenes/ref.h"
#include "platform/text/enum_table.h"

namespace Pellix::inline Platform {

class SceneObject;

PELLIX_ENUM(AudioAction, Play, Pause, Stop, StopAll, SetVolume, SetVolumeProperty, SetPitch);

/// Plays and stops sounds by their event names in sound banks. Unknown names are ignored without a
/// warning: their bank may not have been loaded yet.
///
/// Two events exist without a bank: "mus/vol" controls all events whose names begin with "mus/",
/// and "sfx/vol" all others. They accept volumes (0 to 1, by `SetVolume` or `SetVolumeProperty`),
/// pitches and `StopAll`; `Pause` pauses the current sounds, and `Play` resumes them.
class AudioEvents {
 public:
  static void Post(std::string_view event, AudioAction action);
  static void Post(std::string_view event, AudioAction action, float value);
  /// `parent`: for `Play`, the object that the sound follows. Deactivating it stops the sound. If
  /// null, the sound is the same everywhere.
  static void Post(std::string_view event, AudioAction action, const Ref<SceneObject>& parent);

 private:
  friend class Application;

  /// Runs before `Voices::StepFrame`.
  static void StepFrame();
  static void Stop();
};

}  // namespace Pellix::inline Platform
