#pragma once

#include <string>
#include <vector>

#include "platform/animation/animator_controller.h"

namespace Pellix::inline Platform {

/// Where one animator stands in one layer of its controller.
class LayerPlayer {
 public:
  /// Each call gets the same layer again, which the controller owns.
  void Begin(const AnimatorLayer& layer, size_t object_count);

  /// Takes the first transition that fits, and resets the triggers that it needed; then goes on by
  /// `dt` seconds. Appends the events that it passes.
  void Advance(const AnimatorLayer& layer, const std::vector<AnimatorParameter>& parameters,
               std::vector<float>& values, float dt, std::vector<std::string>& events);
  /// Puts what the layer shows over what lies below.
  void Apply(const AnimatorLayer& layer, const std::vector<float>& values, Pose& pose);

  /// Null if the state shows nothing.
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
  Pose fading_;  // What was shown when the state began.
};

}  // namespace Pellix::inline Platform
