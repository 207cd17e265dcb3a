#pragma once

#include <cstdint>
#include <tuple>
#include <vector>

#include "platform/scenes/asset.h"

namespace Pellix::inline Platform {

/// A sound in mono or, with `Sides`, in stereo.
class AudioClip final : public Asset {
 public:
  explicit AudioClip(std::string_view name) : Asset(name) {}

  int32_t SamplesPerSecond = 22050;
  std::vector<int16_t> Samples;
  /// For stereo: the left channel is `Samples` plus `Sides`, the right one `Samples` minus `Sides`.
  /// One value for each `SIDE_STEP` samples saves memory; only high notes lose their direction.
  std::vector<int16_t> Sides;
  static constexpr size_t SIDE_STEP = 4;
  static constexpr auto GetFields() {
    return std::tuple(&AudioClip::SamplesPerSecond, &AudioClip::Samples, &AudioClip::Sides);
  }

  /// Seconds. 0 for a clip that cannot be played.
  float GetLength() const {
    return SamplesPerSecond > 0
               ? static_cast<float>(Samples.size()) / static_cast<float>(SamplesPerSecond)
               : 0;
  }
  /// The samples of left and right, interleaved. Only for a clip with `Sides`.
  std::vector<int16_t> GetStereo() const;
};

}  // namespace Pellix::inline Platform
