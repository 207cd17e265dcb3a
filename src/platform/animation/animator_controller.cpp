/*
 * Prepares a loaded controller for the animators that share it. `Link` turns clip names into clips
 * and the paths in their tracks into indexes into `objects_`, and refuses indexes of states and
 * parameters that are out of range. The clips of a layer come first, because `CollectObjects`
 * merges the lists that `LinkClip` leaves in the states.
 */
#include "platform/animation/animator_controller.h"

#include <algorithm>
#include <set>

#include "platform/blueprints/record_bytes.h"
#include "platform/system/console.h"

namespace Pellix::inline Platform {

/// Lists each object once, in the order in which the states' clips name them.
static std::vector<int> CollectObjects(const AnimatorLayer& layer) {
  std::vector<int> all;
  std::set<const std::vector<int>*> done;
  for (const AnimatorState& state : layer.States) {
    // Skips states without a clip, and lists already merged: states with the same clip share a
    // pointer. Lists {0, 1} and {1, 2} give {0, 1, 2}.
    if (!state.Objects || !done.insert(state.Objects.get()).second) continue;
    for (const int object : *state.Objects) {
      if (std::ranges::count(all, object) == 0) all.push_back(object);
    }
  }
  return all;
}

static void CheckIndex(int32_t index, size_t count, int32_t least = 0) {
  // The count is cast because comparing -1 with an unsigned number would turn it into a huge one,
  // and refuse it even where `least` allows it.
  if (index < least || index >= static_cast<int32_t>(count)) throw RecordError();
}

void AnimatorController::Link(const AssetFinder& find_asset) {
  if (Layers.size() > MAX_LAYERS) throw RecordError();
  // Linking again starts afresh, which renumbers the objects. Animators that use the controller
  // need `SetController` to follow.
  objects_.clear();
  ObjectsByClip known;
  for (AnimatorLayer& layer : Layers) {
    for (AnimatorState& state : layer.States) {
      CheckIndex(state.TimeParameter, Parameters.size(), -1);
      CheckIndex(state.SpeedParameter, Parameters.size(), -1);
      LinkClip(state, find_asset, known);
    }
    layer.Objects = CollectObjects(layer);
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

void AnimatorController::LinkClip(AnimatorState& state, const AssetFinder& find_asset,
                                  ObjectsByClip& known) {
  state.Objects = nullptr;
  state.Clip = state.ClipName.empty() ? nullptr : As<AnimationClip>(find_asset(state.ClipName));
  if (!state.Clip) {
    if (state.ClipName.empty()) return;
    Console::Write(ConsoleType::Warning, GetName() + " lacks the clip " + state.ClipName);
    return;
  }
  // A new clip gets a null entry here, which is filled once and then shared by later states, in
  // other layers too.
  auto& objects = known[state.Clip.Get()];
  if (!objects) objects = std::make_shared<const std::vector<int>>(FindObjects(*state.Clip));
  state.Objects = objects;
}

// The result has one index per track, in the order of the tracks. With "arm" known, tracks for
// "leg" and "arm" give {1, 0}, and "leg" is added to `objects_`.
std::vector<int> AnimatorController::FindObjects(const AnimationClip& clip) {
  std::vector<int> objects;
  for (const AnimationClip::Track& track : clip.Tracks) {
    const auto found = std::ranges::find(objects_, track.Object);
    // For a new path this is the current size, which is the index it is about to get. It has to be
    // computed before `push_back`, which may invalidate `found`.
    objects.push_back(static_cast<int>(found - objects_.begin()));
    if (found == objects_.end()) objects_.push_back(track.Object);
  }
  return objects;
}

int AnimatorController::FindParameter(std::string_view name) const {
  const auto found = std::ranges::find(Parameters, name, &AnimatorParameter::Name);
  return found == Parameters.end() ? -1 : static_cast<int>(found - Parameters.begin());
}

}  // namespace Pellix::inline Platform
