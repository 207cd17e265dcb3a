#pragma once

#include <memory>
#include <span>

#include "platform/audio/voices.h"
#include "platform/math/affine.h"

namespace Pellix::inline Platform {

/// Makes voices heard.
class AudioDevice {
 public:
  /// The machine's default one, as soon as there is one.
  static std::unique_ptr<AudioDevice> Open();
  virtual ~AudioDevice() = default;

  /// From now on exactly these voices sound, as heard from `ears`; if they are too many, the
  /// loudest.
  virtual void Play(std::span<const Voice> voices, const Affine& ears) = 0;
};

}  // namespace Pellix::inline Platform
