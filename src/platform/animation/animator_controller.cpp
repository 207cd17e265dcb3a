#include "platform/animation/animator_controller.h"

#include <algorithm>

#include "platform/blueprints/record_bytes.h"
#include "platform/system/console.h"

namespace Pellix::inline Platform {

static void CheckIndex(int32_t index, size_t count, int32_t least = 0) {
  if (index < least || index >= static_cast<int32_t>(count)) throw RecordError();
}

void AnimatorController::Link(const AssetFinder& find_asset) {
  objects_.clear();
  for (AnimatorLayer& layer : Layers) {
    layer.Objects.clear();
    for (AnimatorState& state : layer.States) {
      CheckIndex(state.TimeParameter, Parameters.size(), -1);
      CheckIndex(state.SpeedParameter, Parameters.size(), -1);
      LinkClip(state, layer, find_asset);
    }
    for (const AnimatorTransition& transition : layer.Transitions) {
      CheckIndex(transition.From, layer.States.size(), -1);
      CheckIndex(transition.To, layer.States.size());
      for (const AnimatorCondition& condition : transition.Conditions) {
        CheckIndex(condition.Parameter, Parameters.size());
      }
    }
  }
  const bool has_states =
      std::ranges::any_of(Layers, [](const AnimatorLayer& layer) { return !layer.States.empty(); });
  if (!has_states) Console::Write(ConsoleType::Warning, GetName() + " has no states");
}

void AnimatorController::LinkClip(AnimatorState& state, AnimatorLayer& layer,
                                  const AssetFinder& find_asset) {
  state.Objects.clear();
  state.Clip = state.ClipName.empty() ? nullptr : As<AnimationClip>(find_asset(state.ClipName));
  if (!state.Clip) {
    if (state.ClipName.empty()) return;
    Console::Write(ConsoleType::Warning, GetName() + " lacks the clip " + state.ClipName);
    return;
  }
  for (const AnimationClip::Track& track : state.Clip->Tracks) {
    const auto found = std::ranges::find(objects_, track.Object);
    const auto index = static_cast<int>(found - objects_.begin());
    if (found == objects_.end()) objects_.push_back(track.Object);
    state.Objects.push_back(index);
    if (std::ranges::count(layer.Objects, index) == 0) layer.Objects.push_back(index);
  }
}

int AnimatorController::FindParameter(std::string_view name) const {
  const auto found = std::ranges::find(Parameters, name, &AnimatorParameter::Name);
  return found == Parameters.end() ? -1 : static_cast<int>(found - Parameters.begin());
}

}  // namespace Pellix::inline Platform
