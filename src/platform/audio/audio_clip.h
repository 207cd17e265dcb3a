#pragma once

#include <cstdint>
#include <tuple>
#include <vector>

#include "platform/scenes/asset.h"

namespace Pellix::inline Platform {

/// A sound, as samples of one channel.
class AudioClip final : public Asset {
 public:
  explicit AudioClip(std::string_view name) : Asset(name) {}

  int32_t SamplesPerSecond = 22050;
  std::vector<int16_t> Samples;
  static constexpr auto GetFields() {
    return std::tuple(&AudioClip::SamplesPerSecond, &AudioClip::Samples);
  }

  /// Seconds. 0 for a clip that cannot be played.
  float GetLength() const {
    return SamplesPerSecond > 0
               ? static_cast<float>(Samples.size()) / static_cast<float>(SamplesPerSecond)
               : 0;
  }
};

}  // namespace Pellix::inline Platform
