#pragma once

#include <memory>
#include <span>

#include "platform/audio/voices.h"
#include "platform/math/affine.h"

namespace Pellix::inline Platform {

/// Plays voices on the machine's loudspeakers.
class AudioDevice {
 public:
  /// Returns at once. `Play` opens the machine's default device in the background, once there is
  /// one.
  static std::unique_ptr<AudioDevice> Open();
  virtual ~AudioDevice() = default;

  /// Plays only these voices from now on, as heard from `ears`; if too many, only the loudest.
  virtual void Play(std::span<const Voice> voices, const Affine& ears) = 0;
};

}  // namespace Pellix::inline Platform
