#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "platform/audio/audio_clip.h"
#include "platform/math/vector.h"
#include "platform/rendering/shown_asset.h"

namespace Pellix::inline Platform {

/// A clip that is being played.
struct Voice {
  ShownAsset<AudioClip> Clip;
  bool Loops = false;
  bool IsPaused = false;
  float Volume = 1;  // From 0 to 1.
  float Pitch = 1;   // A factor of the clip's speed.
  /// World position; none if the clip sounds the same everywhere.
  std::optional<Vector3> Place = {};
  /// Position in the clip, seconds.
  float Time = 0;
  bool HasBegun = false;
  uint32_t Id = 0;
};

/// All clips that are being played, audible or not.
class Voices {
 public:
  /// Returns the voice's id, which is never reused; 0 if the clip is missing or cannot be played.
  static uint32_t Start(Voice voice);
  /// Null once the voice has ended. Valid until the next frame, `Start` or `Stop`.
  static Voice* Find(uint32_t id);
  static void Stop(uint32_t id);
  /// In the order of their start. Valid until the next frame, `Start` or `Stop`.
  static std::span<const Voice> GetAll();

 private:
  friend class Application;

  /// `can_be_heard`: false where nobody listens, as on servers and in tests.
  static void StartDevice(bool can_be_heard);
  static void StepFrame(float dt);
  /// Voices keep advancing while they are silent.
  static void SetSilent(bool silent);
  static void StopDevice();
  static void MakeHeard();
};

}  // namespace Pellix::inline Platform
