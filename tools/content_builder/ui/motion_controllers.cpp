/*
 * Builds an animator controller for each object that has motions, and stores it with its clips in
 * the bundle. AddAnimators passes the motions of one object to ControllerBuilder::Add, which sorts
 * them into layers and registers their parameters. Finish then turns each layer into states and
 * transitions, and writes the controller last. All motions must be added before Finish, because
 * the start state of a layer depends on the parameters' final defaults, and its transitions on all
 * of its motions.
 */
#include "ui/motion_controllers.h"

#include <algorithm>

#include "platform/blueprints/record_bytes.h"
#include "ui/motion_clips.h"
#include "ui/motion_cue.h"

namespace Vantor {

using Pellix::AnimationClip;
using Pellix::AnimatorCondition;
using Pellix::AnimatorLayer;
using Pellix::ParameterType;

namespace {

/// A motion, and the states that are made from it.
struct MotionChain {
  bool IsTriggered() const {
    return std::ranges::count(Cues, ParameterType::Trigger, &MotionCue::Type) > 0;
  }
  /// The cell "First": whether the animator must start in the final state of the motion.
  bool IsFirst() const { return Motion->Source->Get<bool>("First"); }

  const LayoutMotion* Motion;
  std::vector<MotionCue> Cues;
  // The states of the chain are those from FirstState up to, but not including, EndState. Both are
  // set by AddStates.
  int32_t FirstState = 0;
  int32_t EndState = 0;
};

/// Builds the controller of one object.
class ControllerBuilder {
 public:
  ControllerBuilder(const std::string& name, const Theme& theme, Layout& layout,
                    Pellix::BundleWriter& bundle)
      : controller_(name), theme_(theme), layout_(layout), bundle_(bundle) {}

  /// Motions of one layer replace each other; motions of different layers add up.
  void Add(const LayoutMotion& motion) {
    // Without a layer of its own in the row, a motion is placed by its cues. Those with a trigger
    // share "#triggers", and others share the layer named after their first parameter, so that
    // motions for different values of it replace each other. Motions without cues, and triggers
    // that play nothing, stay alone.
    MotionChain chain = {&motion, MotionCue::ReadAll(motion)};
    std::string layer = motion.Source->GetText("Layer");
    const bool is_alone = chain.Cues.empty() || (chain.IsTriggered() && motion.Plays.empty());
    // The number of layers only grows, and this motion adds one, so the next such name gets a
    // higher number.
    if (layer.empty() && is_alone) layer = "#" + std::to_string(layers_.size());
    if (layer.empty()) layer = chain.IsTriggered() ? "#triggers" : chain.Cues[0].Parameter;
    for (const MotionCue& cue : chain.Cues) {
      const int32_t parameter = GetParameter(cue.Parameter, cue.Type, *motion.Source);
      if (chain.IsFirst() && cue.Type != ParameterType::Trigger) {
        // HoldsAtFirst compares these defaults later, so a motion marked as first can also make
        // other motions with the same parameter hold at the start.
        controller_.Parameters[parameter].Default = cue.GetExample();
      }
    }
    auto known = std::ranges::find(layers_, layer, &NamedLayer::first);
    if (known == layers_.end()) known = layers_.insert(known, {layer, {}});
    known->second.push_back(std::move(chain));
  }

  void Finish() {
    // Layers come before the controller is written, since AddLayer may still add parameters for
    // "Speed".
    for (auto& [name, chains] : layers_) AddLayer(chains);
    bundle_.Add(controller_.GetName(), Pellix::ToRecordBytes(controller_),
                Pellix::AssetKind::AnimatorController);
  }

 private:
  using NamedLayer = std::pair<std::string, std::vector<MotionChain>>;

  int32_t GetParameter(const std::string& name, ParameterType type, const ArtRow& row) {
    if (controller_.FindParameter(name) < 0) {
      // These values apply until something else is set: -1 keeps an integer cue for 0 from holding
      // at first, while a cue for a false Bool does hold. A float starts at 1, which suits its use
      // as a speed.
      const float at_first = type == ParameterType::Integer ? -1
                             : type == ParameterType::Float ? 1
                                                            : 0;
      controller_.Parameters.push_back({name, type, at_first});
    }
    const int parameter = controller_.FindParameter(name);
    // The first use decides the type. A later use with another type is reported, but still gets
    // the index of the existing parameter.
    if (controller_.Parameters[parameter].Type != type) row.Report(name + " is of two types");
    return parameter;
  }

  bool HoldsAtFirst(const MotionChain& chain) const {
    // all_of is also true for a motion without cues, so callers must deal with that case first.
    return chain.IsFirst() || std::ranges::all_of(chain.Cues, [&](const MotionCue& cue) {
             return cue.Type == ParameterType::Bool &&
                    controller_.Parameters[controller_.FindParameter(cue.Parameter)].Default ==
                        cue.Value;
           });
  }

  void AddLayer(std::vector<MotionChain>& chains) {
    // The animator begins in the first state. The second state plays nothing.
    AnimatorLayer& layer =
        controller_.Layers.emplace_back(AnimatorLayer{.States = {{}, {}}, .Adds = true});
    std::set<int> rivals;
    // Rivals are collected from the whole layer before any clip is made, so that "only" in one
    // motion also hides what another motion of the layer shows.
    for (const MotionChain& chain : chains) rivals.merge(GetOnlyShown(*chain.Motion));
    for (MotionChain& chain : chains) AddStates(chain, rivals, layer);
    // This needs a loop of its own: the ways in start from the states of the other motions, which
    // must all exist by then.
    for (const MotionChain& chain : chains) AddWaysIn(chain, layer);
    AddWayToRest(chains, layer);
  }

  void AddStates(MotionChain& chain, const std::set<int>& rivals, AnimatorLayer& layer) {
    const std::vector<AnimationClip> clips = MakeClips(*chain.Motion, rivals, theme_, layout_);
    const ArtRow& row = *chain.Motion->Source;
    const std::string speed = row.GetText("Speed");
    const int32_t speed_parameter =
        speed.empty() ? -1 : GetParameter(speed, ParameterType::Float, row);
    // In a layer with just the two initial states, a motion of two steps gets FirstState 2 and
    // EndState 4. The transition from 2 to 3 waits for the end of the first clip.
    chain.FirstState = chain.EndState = static_cast<int32_t>(layer.States.size());
    for (const AnimationClip& clip : clips) {
      if (chain.EndState > chain.FirstState) {
        layer.Transitions.push_back(
            {.From = chain.EndState - 1, .To = chain.EndState, .WaitsForEnd = true});
      }
      layer.States.push_back({.ClipName = Keep(clip), .SpeedParameter = speed_parameter});
      chain.EndState++;
    }
    if (chain.Cues.empty() || !HoldsAtFirst(chain)) return;
    // If the motion holds at the start, the animator begins in its final state instead of playing
    // towards it. A loop is used as it is. Otherwise HoldEnd fills an empty clip with the last
    // value of each track, as keys at time 0.
    layer.States[0] = layer.States.back();
    if (clips.back().Loops) return;
    AnimationClip end("");
    HoldEnd(clips.back(), end);
    layer.States[0].ClipName = Keep(end);
  }

  void AddWaysIn(const MotionChain& chain, AnimatorLayer& layer) const {
    Pellix::AnimatorTransition way = {.To = chain.FirstState,
                                      .FadeTime = chain.Motion->Source->Get<float>("Fade")};
    for (const MotionCue& cue : chain.Cues) {
      way.Conditions.push_back({controller_.FindParameter(cue.Parameter), cue.Sign, cue.Value});
    }
    // Transitions to other motions take precedence over the one to the current motion's next step.
    const auto add = [&](int32_t from) {
      way.From = from;
      // The place is searched anew for each insertion, because inserting moves the waiting
      // transitions back. Ways that were added earlier stay in front of later ones.
      const auto place =
          std::ranges::find(layer.Transitions, true, &Pellix::AnimatorTransition::WaitsForEnd);
      layer.Transitions.insert(place, way);
    };
    // A triggered motion gets a single transition, with -1 where others have the index of a state.
    if (chain.IsTriggered()) return add(-1);
    if (chain.Cues.empty()) return add(0);
    // A condition that stays true must not restart its motion.
    for (int32_t from = HoldsAtFirst(chain) ? 1 : 0; from < std::ssize(layer.States); from++) {
      if (from < chain.FirstState || from >= chain.EndState) add(from);
    }
  }

  /// Adds a transition to the state that plays nothing, for parameter values without a motion. Only
  /// if each motion has a single condition, which is no trigger.
  void AddWayToRest(const std::vector<MotionChain>& chains, AnimatorLayer& layer) const {
    Pellix::AnimatorTransition way = {.To = 1};
    for (const MotionChain& chain : chains) {
      // One motion with several cues, none, or a trigger is enough to leave the whole layer
      // without this transition.
      if (chain.Cues.size() != 1 || chain.IsTriggered()) return;
      const MotionCue& cue = chain.Cues[0];
      using enum Pellix::Comparison;
      // Each motion adds the opposite of its cue, so motions for two values of a parameter give
      // two IsNot conditions. The comparison uses GetExample(), as the default in Add does, and
      // not cue.Value.
      const AnimatorCondition opposite = {controller_.FindParameter(cue.Parameter),
                                          cue.Sign == Is        ? IsNot
                                          : cue.Sign == IsAbove ? IsBelow
                                                                : IsAbove,
                                          cue.GetExample()};
      way.Conditions.push_back(opposite);
      // With different fades in one layer, the one of the last motion remains.
      way.FadeTime = chain.Motion->Source->Get<float>("Fade");
    }
    layer.Transitions.insert(layer.Transitions.begin(), way);
  }

  std::string Keep(const AnimationClip& clip) {
    // The count runs across all layers of the controller, so its clips get different names, such
    // as "ui_title.bar.0" and "ui_title.bar.1".
    std::string name = controller_.GetName() + "." + std::to_string(clip_count_++);
    bundle_.Add(name, Pellix::ToRecordBytes(clip), Pellix::AssetKind::AnimationClip);
    return name;
  }

  Pellix::AnimatorController controller_;
  const Theme& theme_;
  Layout& layout_;
  Pellix::BundleWriter& bundle_;
  // A vector keeps the layers in the order in which their first motions were added.
  std::vector<NamedLayer> layers_;
  int clip_count_ = 0;
};

}  // namespace

void AddAnimators(Layout& layout, const Theme& theme, Pellix::BundleWriter& bundle) {
  // The set holds each object once, however many motions it has, so it gets one controller.
  std::set<int> animators;
  for (const LayoutMotion& motion : layout.Motions) animators.insert(motion.Animator);
  for (const int animator : animators) {
    // This reference stays valid through Finish: building clips may add components to nodes, but
    // no nodes to the layout.
    LayoutNode& node = layout.Nodes[animator];
    const std::string name = layout.Nodes[0].Object.Name + "." + node.Object.Name;
    ControllerBuilder builder(name, theme, layout, bundle);
    for (const LayoutMotion& motion : layout.Motions) {
      if (motion.Animator == animator) builder.Add(motion);
    }
    builder.Finish();
    node.Set("Animator", "Controller", name);
    // Screens keep moving while a battle is paused.
    node.SetDefault("Animator", "UpdateMode", "Unscaled");
  }
}

}  // namespace Vantor
