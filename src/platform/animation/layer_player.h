#pragma once

#include <string>
#include <vector>

#include "platform/animation/animator_controller.h"

namespace Pellix::inline Platform {

/// The current state of one animator in one layer of its controller.
class LayerPlayer {
 public:
  /// All later calls must pass the same `layer`, which the controller owns.
  void Begin(const AnimatorLayer& layer, size_t object_count);

  /// Takes the first transition that fits, if any, and resets its triggers; then plays the clip for
  /// `dt` seconds at the state's speed, and appends the clip's events in that time.
  void Advance(const AnimatorLayer& layer, const std::vector<AnimatorParameter>& parameters,
               std::vector<float>& values, float dt, std::vector<std::string>& events);
  /// Applies the layer to `pose`, which holds the result of the earlier layers.
  void Apply(const AnimatorLayer& layer, const std::vector<float>& values, Pose& pose);

  /// Null if the current state has no clip.
  const AnimationClip* GetClip(const AnimatorLayer& layer) const {
    return layer.States.empty() ? nullptr : layer.States[state_].Clip.Get();
  }

 private:
  bool Fits(const AnimatorLayer& layer, const std::vector<AnimatorParameter>& parameters,
            const std::vector<float>& values, const AnimatorTransition& transition) const;
  bool HasEnded(const AnimatorLayer& layer) const;
  void PassTime(const AnimatorLayer& layer, float dt, std::vector<std::string>& events);

  size_t state_ = 0;
  float time_ = 0;  // In the clip, seconds.
  bool has_looped_ = false;
  float fade_time_ = 0;
  float fade_left_ = 0;
  Pose shown_;
  Pose fading_;  // The pose when the state began.
};

}  // namespace Pellix::inline Platform
