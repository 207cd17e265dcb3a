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

/// A value that the game sets to control transitions, speeds and times in clips. A transition
/// resets the triggers among its conditions.
struct AnimatorParameter {
  std::string Name = {};
  ParameterType Type = ParameterType::Float;
  float Default = 0;  // 0 or 1 for a bool.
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
  bool WaitsForEnd = false;                        // Of the clip, or of its first pass if it loops.
  float FadeTime = 0;                              // Seconds.
  static constexpr auto GetFields() {
    return std::tuple(&AnimatorTransition::From, &AnimatorTransition::To,
                      &AnimatorTransition::Conditions, &AnimatorTransition::WaitsForEnd,
                      &AnimatorTransition::FadeTime);
  }
};

struct AnimatorState {
  std::string Name = {};
  std::string ClipName = {};  // Empty for a state that moves nothing.
  float Speed = 1;
  /// -1, or the parameter that sets the time in the clip, in seconds.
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

/// A layer has one current state, at first `States[0]`. Where layers move the same objects, a later
/// layer overrides the earlier ones, unless it `Adds`.
struct AnimatorLayer {
  std::vector<AnimatorState> States = {};
  std::vector<AnimatorTransition> Transitions = {};  // The first that fits is taken.
  /// Adds to the movement of earlier layers instead of overriding it.
  bool Adds = false;
  static constexpr auto GetFields() {
    return std::tuple(&AnimatorLayer::States, &AnimatorLayer::Transitions, &AnimatorLayer::Adds);
  }

  /// All objects that the states' clips move, as indexes into `AnimatorController::GetObjects`.
  /// Filled by `AnimatorController::Link`.
  std::vector<int> Objects = {};
};

/// The animation states of a figure or screen. Animators share a controller, and never change it.
class AnimatorController final : public Asset {
 public:
  explicit AnimatorController(std::string_view name) : Asset(name) {}

  std::vector<AnimatorParameter> Parameters;
  std::vector<AnimatorLayer> Layers;
  static constexpr auto GetFields() {
    return std::tuple(&AnimatorController::Parameters, &AnimatorController::Layers);
  }

  /// Limits memory, as animators keep poses for each layer. Figures have up to five layers.
  static constexpr size_t MAX_LAYERS = 32;

  /// Finds the clips; a state whose clip is missing moves nothing, with a warning on the console.
  /// Throws `RecordError` for an invalid index of a state or parameter, and for too many layers.
  void Link(const AssetFinder& find_asset);

  /// The paths of all objects that the clips move, each once.
  const std::vector<std::string>& GetObjects() const { return objects_; }
  /// -1 if there is none. Case-sensitive.
  int FindParameter(std::string_view name) const;

 private:
  using ObjectsByClip = std::map<const AnimationClip*, std::shared_ptr<const std::vector<int>>>;

  void LinkClip(AnimatorState& state, const AssetFinder& find_asset, ObjectsByClip& known);
  std::vector<int> FindObjects(const AnimationClip& clip);

  std::vector<std::string> objects_;
};

}  // namespace Pellix::inline Platform
