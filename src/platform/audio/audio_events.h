#pragma once

#include <string_view>

#include "platform/scenes/ref.h"
#include "platform/text/enum_table.h"

namespace Pellix::inline Platform {

class SceneObject;

PELLIX_ENUM(AudioAction, Play, Pause, Stop, StopAll, SetVolume, SetVolumeProperty, SetPitch);

/// Plays and stops sounds by the names that banks give them. Unknown names are ignored quietly: a
/// bank may not have been loaded yet.
///
/// Two events are there without a bank: "mus/vol" controls all music, which is what has a name that
/// begins with "mus/", and "sfx/vol" everything else. They take volumes (0 to 1; both actions mean
/// the same), pitches and `StopAll`; `Pause` holds what sounds, and `Play` lets it go on.
class AudioEvents {
 public:
  static void Post(std::string_view event, AudioAction action);
  static void Post(std::string_view event, AudioAction action, float value);
  /// The sound follows `parent`, and ends when that is no longer active. Null: it sounds the same
  /// everywhere.
  static void Post(std::string_view event, AudioAction action, const Ref<SceneObject>& parent);

 private:
  friend class Application;

  /// Before the voices' own step.
  static void StepFrame();
  static void Stop();
};

}  // namespace Pellix::inline Platform
