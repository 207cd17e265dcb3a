#include "platform/animation/layer_player.h"

#include <algorithm>
#include <cmath>

namespace Pellix::inline Platform {

static bool Holds(const AnimatorCondition& condition, float value) {
  switch (condition.Sign) {
    case Comparison::Is:
      return value == condition.Value;
    case Comparison::IsNot:
      return value != condition.Value;
    case Comparison::IsAbove:
      return value > condition.Value;
    case Comparison::IsBelow:
      return value < condition.Value;
  }
  return false;
}

void LayerPlayer::Begin(const AnimatorLayer& layer, size_t object_count) {
  *this = {};
  if (layer.Objects.empty()) return;
  shown_.resize(object_count);
  fading_.resize(object_count);
}

void LayerPlayer::Advance(const AnimatorLayer& layer,
                          const std::vector<AnimatorParameter>& parameters,
                          std::vector<float>& values, float dt, std::vector<std::string>& events) {
  if (layer.States.empty()) return;
  const auto transition =
      std::ranges::find_if(layer.Transitions, [&](const AnimatorTransition& candidate) {
        return Fits(layer, parameters, values, candidate);
      });
  if (transition != layer.Transitions.end()) {
    for (const AnimatorCondition& condition : transition->Conditions) {
      if (parameters[condition.Parameter].Type == ParameterType::Trigger) {
        values[condition.Parameter] = 0;
      }
    }
    state_ = static_cast<size_t>(transition->To);
    time_ = 0;
    has_looped_ = false;
    fade_time_ = fade_left_ = transition->FadeTime;
    fading_ = shown_;
  }
  fade_left_ = std::max(fade_left_ - dt, 0.0F);
  const int32_t speed = layer.States[state_].SpeedParameter;
  PassTime(layer, speed < 0 ? dt : dt * std::max(0.0F, values[speed]), events);
}

bool LayerPlayer::Fits(const AnimatorLayer& layer, const std::vector<AnimatorParameter>& parameters,
                       const std::vector<float>& values,
                       const AnimatorTransition& transition) const {
  if (transition.From >= 0 && transition.From != static_cast<int32_t>(state_)) return false;
  if (transition.WaitsForEnd && !HasEnded(layer)) return false;
  bool has_trigger = false;
  for (const AnimatorCondition& condition : transition.Conditions) {
    if (!Holds(condition, values[condition.Parameter])) return false;
    has_trigger |= parameters[condition.Parameter].Type == ParameterType::Trigger &&
                   values[condition.Parameter] != 0;
  }
  // Without a trigger, a transition "from every state" would restart its target in each frame.
  return has_trigger || transition.From >= 0 || transition.To != static_cast<int32_t>(state_);
}

bool LayerPlayer::HasEnded(const AnimatorLayer& layer) const {
  const AnimationClip* clip = GetClip(layer);
  return !clip || has_looped_ || time_ >= clip->Length;
}

void LayerPlayer::PassTime(const AnimatorLayer& layer, float dt, std::vector<std::string>& events) {
  const AnimationClip* clip = GetClip(layer);
  const AnimatorState& state = layer.States[state_];
  if (!clip || state.TimeParameter >= 0) return;
  const float from = time_;
  const float to = from + dt * state.Speed;
  const bool wraps = clip->Loops && clip->Length > 0 && to >= clip->Length;
  time_ = wraps ? std::fmod(to, clip->Length) : to;
  has_looped_ |= wraps;
  for (const AnimationClip::Event& event : clip->Events) {
    const bool was_ahead = event.Time >= from;
    const bool is_reached = event.Time < time_;
    const bool is_whole_pass = wraps && to - from >= clip->Length;
    if (is_whole_pass || (wraps ? was_ahead || is_reached : was_ahead && is_reached)) {
      events.push_back(event.Name);
    }
  }
}

void LayerPlayer::Apply(const AnimatorLayer& layer, const std::vector<float>& values, Pose& pose) {
  if (const AnimationClip* clip = GetClip(layer)) {
    const AnimatorState& state = layer.States[state_];
    const float time = state.TimeParameter < 0 ? time_ : values[state.TimeParameter];
    const std::vector<int>& objects = *state.Objects;
    for (size_t i = 0; i < objects.size(); i++) {
      Displacement& shown = pose[objects[i]];
      const Displacement own = clip->Sample(clip->Tracks[i], time);
      shown = layer.Adds ? Combine(shown, own) : own;
    }
  }
  const float fade = fade_left_ > 0 ? fade_left_ / fade_time_ : 0;
  for (const int object : layer.Objects) {
    if (fade > 0) pose[object] = Mix(pose[object], fading_[object], fade);
    shown_[object] = pose[object];
  }
}

}  // namespace Pellix::inline Platform
