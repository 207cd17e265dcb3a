/*
 * Computes a track's displacement at a given time. Each property is sampled from its own keys and
 * keeps its default if it has none. Keys must be in ascending order of time.
 */
#include "platform/animation/animation_clip.h"

#include <algorithm>

namespace Pellix::inline Platform {

/// Leaves `value` alone if there are no keys.
template <class T>
static void Sample(const std::vector<AnimationClip::Key<T>>& keys, float time, bool is_smooth,
                   T& value) {
  if (keys.empty()) return;
  // Finds the first key later than `time`. The key before it is thus strictly earlier, even among
  // duplicates, so the division below is never by zero.
  const auto next = std::ranges::upper_bound(keys, time, {}, &AnimationClip::Key<T>::Time);
  if (next == keys.begin() || next == keys.end()) {
    value = next == keys.begin() ? next->Value : keys.back().Value;
    return;
  }
  const auto last = next - 1;
  float t = (time - last->Time) / (next->Time - last->Time);
  // Eases in and out: 0.25 becomes 0.15625, while 0, 0.5 and 1 stay.
  if (is_smooth) t = t * t * (3 - 2 * t);
  value = Mix(last->Value, next->Value, t);
}

Displacement AnimationClip::Sample(const Track& track, float time) const {
  Displacement displacement;
  Platform::Sample(track.Moves, time, IsSmooth, displacement.Move);
  Platform::Sample(track.Turns, time, IsSmooth, displacement.Turn);
  Platform::Sample(track.Stretches, time, IsSmooth, displacement.Stretch);
  Platform::Sample(track.Growths, time, IsSmooth, displacement.Growth);
  Platform::Sample(track.Opacities, time, IsSmooth, displacement.Opacity);
  Platform::Sample(track.Tints, time, IsSmooth, displacement.Tint);
  for (const Key<float>& key : track.Switches) {
    // Switches jump instead of blending: the last key reached wins, and the first applies even
    // before its time.
    if (key.Time <= time || &key == track.Switches.data()) displacement.Switch = key.Value;
  }
  return displacement;
}

}  // namespace Pellix::inline Platform
