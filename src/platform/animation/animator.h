#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/animation/animated_rect.h"
#include "platform/animation/layer_player.h"
#include "platform/rendering/shown_asset.h"
#include "platform/scenes/behaviour.h"
#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {

/// Receives the clip events of the animator on the same object.
class AnimationEventReceiver : public Behaviour {
 public:
  /// Called right after the figure has moved past the event in its clip. May destroy anything.
  virtual void OnAnimationEvent(const std::string& name) = 0;
};

PELLIX_ENUM(AnimatorUpdateMode, Scaled, Unscaled);

/// Animates its object and the objects below it. Restarts when its object becomes active or the
/// controller is set; disabling the animator only pauses it.
///
/// Parameters that the controller lacks, or has with another type, are ignored without a warning:
/// callers needn't know which ones a figure has.
class Animator final : public CopyableComponent<Animator, Behaviour> {
 public:
  /// The trigger stays set until a transition, `ResetTrigger` or a restart clears it.
  void SetTrigger(std::string_view name) { Set(name, ParameterType::Trigger, 1); }
  void ResetTrigger(std::string_view name) { Set(name, ParameterType::Trigger, 0); }
  void SetBool(std::string_view name, bool value) { Set(name, ParameterType::Bool, value ? 1 : 0); }
  void SetInteger(std::string_view name, int32_t value) {
    Set(name, ParameterType::Integer, static_cast<float>(value));
  }
  void SetFloat(std::string_view name, float value) { Set(name, ParameterType::Float, value); }
  /// 0 if the controller doesn't have the parameter.
  float GetFloat(std::string_view name) const;
  /// Whether the current state of any layer has a clip.
  bool HasClip() const;
  /// Case-sensitive.
  bool HasParameter(std::string_view name) const;

  /// False while the object is inactive: parameters set meanwhile are lost when it becomes active.
  bool IsInitialized() const { return GetObject() && GetObject()->IsActiveInHierarchy(); }

  const Ref<AnimatorController>& GetController() const { return controller_.Get(); }
  void SetController(const Ref<AnimatorController>& controller);

  AnimatorUpdateMode GetUpdateMode() const { return update_mode_; }
  void SetUpdateMode(AnimatorUpdateMode mode) { update_mode_ = mode; }

 private:
  friend class Application;

  /// An object that the controller moves.
  struct Joint {
    Ref<SceneObject> Object;
    Vector3 Position;  // At rest.
    Quaternion Rotation;
    Vector3 Scale;
  };

  /// Advances the enabled animators, and reports the clip events that they pass.
  static void StepFrame(float dt);

  void OnActivate() override { Restart(); }
  void OnEnable() override;
  void OnDisable() override;
  void OnCopied(const CopiedObjects& copies) override;

  void Set(std::string_view name, ParameterType type, float value);
  void Restart();
  void FindJoints();
  void Advance(float dt);
  void ShowPose();
  void SendEvents();

  ShownAsset<AnimatorController> controller_;
  AnimatorUpdateMode update_mode_ = AnimatorUpdateMode::Scaled;
  std::vector<float> values_;  // In the order of the controller's parameters.
  std::vector<LayerPlayer> layers_;
  std::vector<Joint> joints_;  // One for each object of the controller; set in the first frame.
  std::vector<std::pair<size_t, AnimatedRect>> rects_;  // Canvas objects, by index in `joints_`.
  Pose pose_;
  std::vector<std::string> events_;
};

}  // namespace Pellix::inline Platform
