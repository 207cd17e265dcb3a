#pragma once

#include <map>
#include <memory>
#include <string>
#include <tuple>
#include <vector>

#include "platform/animation/animation_clip.h"
#include "platform/blueprints/setting_value.h"
#include "platform/text/enum_table.h"

namespace Pellix::inline Platform {

PELLIX_ENUM(ParameterType, Bool, Integer, Float, Trigger);
PELLIX_ENUM(Comparison, Is, IsNot, IsAbove, IsBelow);

/// A value that the game sets and transitions look at. A trigger stays set until a transition uses
/// it up.
struct AnimatorParameter {
  std::string Name = {};
  ParameterType Type = ParameterType::Float;
  float Default = 0;  // Of a bool 0 or 1.
  static constexpr auto GetFields() {
    return std::tuple(&AnimatorParameter::Name, &AnimatorParameter::Type,
                      &AnimatorParameter::Default);
  }
};

struct AnimatorCondition {
  int32_t Parameter = 0;
  Comparison Sign = Comparison::Is;
  float Value = 1;
  static constexpr auto GetFields() {
    return std::tuple(&AnimatorCondition::Parameter, &AnimatorCondition::Sign,
                      &AnimatorCondition::Value);
  }
};

struct AnimatorTransition {
  int32_t From = -1;  // -1 for every state.
  int32_t To = 0;
  std::vector<AnimatorCondition> Conditions = {};  // All must hold.
  bool WaitsForEnd = false;                        // Of the clip.
  float FadeTime = 0;                              // Seconds.
  static constexpr auto GetFields() {
    return std::tuple(&AnimatorTransition::From, &AnimatorTransition::To,
                      &AnimatorTransition::Conditions, &AnimatorTransition::WaitsForEnd,
                      &AnimatorTransition::FadeTime);
  }
};

struct AnimatorState {
  std::string Name = {};
  std::string ClipName = {};  // Empty for one that shows nothing.
  float Speed = 1;
  /// -1, or the parameter that says where in the clip the figure stands: its keys lie at the
  /// parameter's values instead of at times.
  int32_t TimeParameter = -1;
  /// -1, or the parameter that multiplies the speed.
  int32_t SpeedParameter = -1;
  static constexpr auto GetFields() {
    return std::tuple(&AnimatorState::Name, &AnimatorState::ClipName, &AnimatorState::Speed,
                      &AnimatorState::TimeParameter, &AnimatorState::SpeedParameter);
  }

  // Filled by `AnimatorController::Link`.
  Ref<AnimationClip> Clip = {};
  /// The objects of the clip's tracks, as indexes into `AnimatorController::GetObjects`. States
  /// with the same clip share them.
  std::shared_ptr<const std::vector<int>> Objects = {};
};

/// One state at a time; the first is where it begins. Later layers cover what earlier ones do with
/// the same objects.
struct AnimatorLayer {
  std::vector<AnimatorState> States = {};
  std::vector<AnimatorTransition> Transitions = {};  // The first that fits is taken.
  /// It adds to what earlier layers do instead of covering it.
  bool Adds = false;
  static constexpr auto GetFields() {
    return std::tuple(&AnimatorLayer::States, &AnimatorLayer::Transitions, &AnimatorLayer::Adds);
  }

  std::vector<int> Objects = {};  // That its clips move. Filled by `AnimatorController::Link`.
};

/// What a figure can do, and when it does it. Many animators share one; nobody changes it.
class AnimatorController final : public Asset {
 public:
  explicit AnimatorController(std::string_view name) : Asset(name) {}

  std::vector<AnimatorParameter> Parameters;
  std::vector<AnimatorLayer> Layers;
  static constexpr auto GetFields() {
    return std::tuple(&AnimatorController::Parameters, &AnimatorController::Layers);
  }

  /// Animators have a pose for each layer. Figures have one or two.
  static constexpr size_t MAX_LAYERS = 32;

  /// Finds the clips; states whose clip is missing show nothing, with a line on the console. Throws
  /// `RecordError` for a state or parameter that there is not, and for too many layers.
  void Link(const AssetFinder& find_asset);

  /// The tracks' objects, each once.
  const std::vector<std::string>& GetObjects() const { return objects_; }
  /// -1 if there is none. Case counts.
  int FindParameter(std::string_view name) const;

 private:
  using ObjectsByClip = std::map<const AnimationClip*, std::shared_ptr<const std::vector<int>>>;

  void LinkClip(AnimatorState& state, const AssetFinder& find_asset, ObjectsByClip& known);
  std::vector<int> FindObjects(const AnimationClip& clip);

  std::vector<std::string> objects_;
};

}  // namespace Pellix::inline Platform
