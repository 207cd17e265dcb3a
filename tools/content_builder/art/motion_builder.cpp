/*
 * Turns table rows into animation clips and animator controllers, kept in two maps by name. The
 * first row that uses a name creates its clip or controller, so keys and events may come before
 * the clip's own row. Rows of keys pass through ReadKeys, which also extends the clip, into the
 * track of the object in the column "Bone". Controllers store indices that are looked up while a
 * row is read. Parameters must therefore be added before the states and transitions that use them,
 * and states before their transitions.
 */
#include "art/motion_builder.h"

#include <algorithm>

#include "platform/math/numbers.h"
#include "platform/text/text.h"

namespace Vantor {

using Pellix::AnimationClip;
using Pellix::AnimatorController;
using Pellix::AnimatorLayer;
using Pellix::AnimatorState;
using Pellix::Vector3;

// Clips

void MotionBuilder::AddClip(const ArtRow& row) {
  AnimationClip& clip = GetClip(row.GetUid());
  // The current length is the default, so an extension by keys that were read earlier survives if
  // the row gives no length. A length in the row replaces it.
  clip.Length = row.Get<float>("Length", clip.Length);
  clip.Loops = row.Get<bool>("Loops");
  clip.IsSmooth = row.Get<bool>("Smooth", true);
}

// Events stay in the order of their rows and, unlike keys, do not extend the clip.
void MotionBuilder::AddClipEvent(const ArtRow& row) {
  GetClip(row.GetUid()).Events.push_back({row.Get<float>("Time"), row.GetText("Event")});
}

// The reference points into `clip.Tracks`, so adding another track can invalidate it.
AnimationClip::Track& MotionBuilder::GetTrack(AnimationClip& clip, const std::string& object) {
  const auto found = std::ranges::find(clip.Tracks, object, &AnimationClip::Track::Object);
  if (found != clip.Tracks.end()) return *found;
  clip.Tracks.push_back({.Object = object});
  return clip.Tracks.back();
}

template <class T>
MotionBuilder::Keys<T> MotionBuilder::ReadKeys(const ArtRow& row, AnimationClip& clip) {
  // Column names are the times. With columns 0, 0.5 and 1 and an empty cell under 0.5, the row
  // gives keys at 0 and 1 only, and the clip lasts at least 1.
  Keys<T> keys;
  for (const std::string& column : row.GetColumns()) {
    float time = 0;
    if (column == "Bone" || row.GetText(column).empty()) continue;
    if (Pellix::Numbers::ParseFloat(column, time) != Pellix::Numbers::ParseResult::Ok) {
      row.Report("\"" + column + "\" is no time");
      continue;
    }
    if (!keys.empty() && time <= keys.back().Time) row.Report("times must ascend");
    keys.push_back({time, row.Get<T>(column)});
    clip.Length = std::max(clip.Length, time);
  }
  return keys;
}

void MotionBuilder::AddTurn(const ArtRow& row) {
  AnimationClip& clip = GetClip(row.GetUid());
  // The reference stays valid during the loop, since ReadKeys changes only the clip's length.
  AnimationClip::Track& track = GetTrack(clip, row.GetText("Bone"));
  for (const auto& key : ReadKeys<Vector3>(row, clip)) {
    // Cells hold Euler angles but the track holds quaternions, so turns cannot use AddKeys, which
    // stores keys as they were read.
    track.Turns.push_back({key.Time, Pellix::Quaternion::FromEuler(key.Value)});
  }
}

// Replaces the track's keys of this kind, so the last row for an object wins, whereas AddTurn
// appends.
template <class T>
void MotionBuilder::AddKeys(const ArtRow& row, Keys<T> AnimationClip::Track::*keys) {
  AnimationClip& clip = GetClip(row.GetUid());
  GetTrack(clip, row.GetText("Bone")).*keys = ReadKeys<T>(row, clip);
}

// The pointer to a member picks the list of keys, and the compiler deduces from it the type that
// the cells are read as.
void MotionBuilder::AddMove(const ArtRow& row) { AddKeys(row, &AnimationClip::Track::Moves); }
void MotionBuilder::AddStretch(const ArtRow& row) {
  AddKeys(row, &AnimationClip::Track::Stretches);
}
void MotionBuilder::AddGrowth(const ArtRow& row) { AddKeys(row, &AnimationClip::Track::Growths); }
void MotionBuilder::AddOpacity(const ArtRow& row) {
  AddKeys(row, &AnimationClip::Track::Opacities);
}
void MotionBuilder::AddTint(const ArtRow& row) { AddKeys(row, &AnimationClip::Track::Tints); }
void MotionBuilder::AddSwitch(const ArtRow& row) { AddKeys(row, &AnimationClip::Track::Switches); }

// Controllers

void MotionBuilder::AddParameter(const ArtRow& row) {
  // States and conditions refer to a parameter by its position in this list, so the order must not
  // change later.
  GetController(row.GetUid())
      .Parameters.push_back({row.GetText("Parameter"), row.Get<Pellix::ParameterType>("Type"),
                             row.Get<float>("Default")});
}

void MotionBuilder::AddState(const ArtRow& row) {
  AnimatorController& controller = GetController(row.GetUid());
  const auto layer = static_cast<size_t>(std::clamp(row.Get<int32_t>("Layer"), 0, 15));
  // Fills gaps as well: a state on layer 2 also creates layers 0 and 1 if they are lacking.
  if (layer >= controller.Layers.size()) controller.Layers.resize(layer + 1);
  const std::string follows = row.GetText("Follows");
  const int parameter = controller.FindParameter(follows);
  // An empty cell is no mistake, as a state need not follow a parameter.
  if (!follows.empty() && parameter < 0) row.Report("there is no parameter " + follows);
  controller.Layers[layer].States.push_back({.Name = row.GetText("State"),
                                             .ClipName = row.GetText("Clip"),
                                             .Speed = row.Get<float>("Speed", 1),
                                             .TimeParameter = parameter});
}

namespace {

/// The layer with a state of this name, and the state's index there. Reports a missing state.
std::pair<AnimatorLayer*, int> FindState(AnimatorController& controller, const ArtRow& row,
                                         const std::string& name) {
  // The first layer with a match wins, so a name that occurs on two layers always means the lower
  // one. The pointer holds until `Layers` is resized.
  for (AnimatorLayer& layer : controller.Layers) {
    const auto found = std::ranges::find(layer.States, name, &AnimatorState::Name);
    if (found != layer.States.end()) {
      return {&layer, static_cast<int>(found - layer.States.begin())};
    }
  }
  row.Report("there is no state " + name);
  return {nullptr, -1};
}

/// Parses a condition such as "Dead", "not HasCover", "Motivation = 2" or "Yaw > 10".
std::optional<Pellix::AnimatorCondition> ReadCondition(const AnimatorController& controller,
                                                       std::string_view text) {
  struct Form {
    std::string_view Sign;
    Pellix::Comparison Comparison;
  };
  Pellix::AnimatorCondition condition;
  std::string_view name = text;
  // Without a comparison sign, the condition keeps its default value, and "not " only turns the
  // comparison round.
  if (name.starts_with("not ")) {
    name.remove_prefix(4);
    condition.Sign = Pellix::Comparison::IsNot;
  }
  // The blanks belong to the signs, so " = " does not match inside " != ". In "Yaw > 10" the sign
  // is at 3, which makes the name "Yaw" and the value, from 3 + 3 on, "10".
  for (const Form& form : {Form{" = ", Pellix::Comparison::Is},
                           {" != ", Pellix::Comparison::IsNot},
                           {" > ", Pellix::Comparison::IsAbove},
                           {" < ", Pellix::Comparison::IsBelow}}) {
    const size_t sign = text.find(form.Sign);
    if (sign == std::string_view::npos) continue;
    name = text.substr(0, sign);
    condition.Sign = form.Comparison;
    const std::string_view value = text.substr(sign + form.Sign.size());
    if (Pellix::Numbers::ParseFloat(value, condition.Value) != Pellix::Numbers::ParseResult::Ok) {
      return std::nullopt;
    }
  }
  condition.Parameter = controller.FindParameter(Pellix::Text::Trim(name));
  if (condition.Parameter < 0) return std::nullopt;
  return condition;
}

}  // namespace

void MotionBuilder::AddTransition(const ArtRow& row) {
  AnimatorController& controller = GetController(row.GetUid());
  // The target state decides which layer gets the transition.
  const auto [layer, to] = FindState(controller, row, row.GetText("To"));
  if (!layer) return;
  Pellix::AnimatorTransition transition{
      .To = to, .WaitsForEnd = row.Get<bool>("AtEnd"), .FadeTime = row.Get<float>("Fade", 0.15F)};
  for (const std::string& text : SplitList(row.GetText("When"))) {
    if (text.empty()) continue;
    const auto condition = ReadCondition(controller, text);
    if (!condition) row.Report("\"" + text + "\" is no condition");
    transition.Conditions.push_back(condition.value_or(Pellix::AnimatorCondition()));
  }
  // Adds a transition for each state in the cell "From". If the cell is empty, adds one that can
  // start from any state.
  for (const std::string& name : SplitList(row.GetText("From"))) {
    if (!name.empty()) {
      const auto [from_layer, from] = FindState(controller, row, name);
      // State indices count within one layer, so an index from another layer would point to an
      // unrelated state. FindState has already reported a missing one.
      if (from_layer && from_layer != layer) row.Report(name + " is in another layer");
      transition.From = from;
    }
    layer->Transitions.push_back(transition);
  }
}

}  // namespace Vantor
