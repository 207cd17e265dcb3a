#include "platform/audio/audio_clip.h"

#include <algorithm>

namespace Pellix::inline Platform {

std::vector<int16_t> AudioClip::GetStereo() const {
  std::vector<int16_t> stereo;
  stereo.reserve(Samples.size() * 2);
  const auto clip = [](int sample) {
    return static_cast<int16_t>(std::clamp(sample, INT16_MIN, INT16_MAX));
  };
  for (size_t i = 0; i < Samples.size(); i++) {
    // After the last of `Sides` comes the first, since the clip may loop.
    const int side = Sides[i / SIDE_STEP % Sides.size()];
    const int next = Sides[(i / SIDE_STEP + 1) % Sides.size()];
    const int between = side + (next - side) * static_cast<int>(i % SIDE_STEP) / int{SIDE_STEP};
    stereo.push_back(clip(Samples[i] + between));
    stereo.push_back(clip(Samples[i] - between));
  }
  return stereo;
}

}  // namespace Pellix::inline Platform
