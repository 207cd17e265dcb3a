/*
 * Plays animator controllers on scene objects, one step a frame. Each enabled animator advances
 * its layers, which add up to one pose of displacements, shows that pose relative to the rest
 * values in `joints_`, and then sends the clip events collected on the way. The controller's
 * object list, `joints_` and `pose_` share their indexes, so they have to stay aligned. Rest
 * values are read in the first frame after a controller is set, so the objects must be in their
 * rest pose by then.
 */
#include "platform/animation/animator.h"

#include <algorithm>

#include "platform/scenes/step_list.h"
#include "platform/system/clock.h"
#include "platform/system/console.h"
#include "platform/ui/rect_transform.h"

namespace Pellix::inline Platform {

namespace {

StepList<Animator> animators;

}  // namespace

void Animator::OnEnable() { animators.Add(*this); }
void Animator::OnDisable() { animators.Remove(*this); }

// The rest values stay as they were copied, so a figure that is copied in the middle of a movement
// doesn't take that pose for its rest pose.
void Animator::OnCopied(const CopiedObjects& copies) {
  for (Joint& joint : joints_) copies.Repoint(joint.Object);
  for (auto& [index, rect] : rects_) rect.Repoint(copies);
}

void Animator::SetController(const Ref<AnimatorController>& controller) {
  controller_ = controller;
  // Before the joints are cleared, since it uses them to put the old controller's objects back to
  // rest. Otherwise `FindJoints` would record a displaced pose as the rest pose.
  Restart();
  joints_.clear();
  rects_.clear();
}

void Animator::Restart() {
  for (const Joint& joint : joints_) {
    if (!joint.Object) continue;
    joint.Object->SetLocalPosition(joint.Position);
    joint.Object->SetLocalRotation(joint.Rotation);
    joint.Object->SetLocalScale(joint.Scale);
  }
  for (auto& [index, rect] : rects_) rect.Show({});
  values_.clear();
  layers_.clear();
  const AnimatorController* controller = GetController().Get();
  if (!controller) return;
  for (const AnimatorParameter& parameter : controller->Parameters) {
    values_.push_back(parameter.Default);
  }
  for (const AnimatorLayer& layer : controller->Layers) {
    layers_.emplace_back().Begin(layer, controller->GetObjects().size());
  }
}

// `Restart` fills `values_` in the order of the controller's parameters, so an index found there
// fits here too.
void Animator::Set(std::string_view name, ParameterType type, float value) {
  const AnimatorController* controller = GetController().Get();
  const int parameter = controller ? controller->FindParameter(name) : -1;
  if (parameter >= 0 && controller->Parameters[parameter].Type == type) values_[parameter] = value;
}

bool Animator::HasClip() const {
  const AnimatorController* controller = GetController().Get();
  for (size_t i = 0; controller && i < layers_.size(); i++) {
    if (layers_[i].GetClip(controller->Layers[i])) return true;
  }
  return false;
}

float Animator::GetFloat(std::string_view name) const {
  const int parameter = GetController() ? GetController()->FindParameter(name) : -1;
  return parameter < 0 ? 0 : values_[parameter];
}

bool Animator::HasParameter(std::string_view name) const {
  return GetController() && GetController()->FindParameter(name) >= 0;
}

void Animator::FindJoints() {
  for (const std::string& name : GetController()->GetObjects()) {
    const Ref<SceneObject> object = name == "." ? GetObject() : GetObject()->FindBelow(name);
    const Ref<RectTransform> frame = object ? object->Get<RectTransform>() : nullptr;
    // The index is that of the empty joint added below, so this must come before it.
    if (frame) rects_.emplace_back(joints_.size(), AnimatedRect(frame));
    if (object && !frame) {
      joints_.push_back({object, object->GetLocalPosition(), object->GetLocalRotation(),
                         object->GetLocalScale()});
    } else {
      // Keeps the indexes aligned with the controller's objects, also for a path that isn't found.
      joints_.emplace_back();
    }
  }
}

void Animator::StepFrame(float dt) {
  animators.Step([&](Animator& animator) {
    const bool is_scaled = animator.update_mode_ == AnimatorUpdateMode::Scaled;
    animator.Advance(is_scaled ? dt * Clock::GetTimeScale() : dt);
    if (!animator.events_.empty()) animator.SendEvents();
  });
}

void Animator::Advance(float dt) {
  if (const AnimatorController* controller = GetController().Get()) {
    if (joints_.empty()) FindJoints();
    // Starts from no displacement, so that a layer which adds doesn't add to the last frame's
    // pose.
    pose_.assign(joints_.size(), {});
    for (size_t i = 0; i < layers_.size(); i++) {
      const AnimatorLayer& layer = controller->Layers[i];
      layers_[i].Advance(layer, controller->Parameters, values_, dt, events_);
      layers_[i].Apply(layer, values_, pose_);
    }
    ShowPose();
  }
}

void Animator::ShowPose() {
  for (size_t i = 0; i < joints_.size(); i++) {
    const Joint& joint = joints_[i];
    SceneObject* object = joint.Object.Get();
    if (!object) continue;
    // Based on the rest pose, not the current one, or the displacements would pile up from frame
    // to frame.
    object->SetLocalPosition(joint.Position + pose_[i].Move);
    object->SetLocalRotation(joint.Rotation * pose_[i].Turn);
    object->SetLocalScale(Scale(joint.Scale, pose_[i].Stretch));
  }
  for (auto& [index, rect] : rects_) rect.Show(pose_[index]);
}

void Animator::SendEvents() {
  // The receiver may destroy the animator, or restart it.
  const Ref<SceneObject> object = GetObject();
  // The loop owns the list it took, so it doesn't need the animator any more.
  for (const std::string& event : std::exchange(events_, {})) {
    // Looked up for each event, as the one before may have destroyed the receiver.
    const auto receiver = object ? object->Get<AnimationEventReceiver>() : nullptr;
    if (!receiver) return;
    try {
      receiver->OnAnimationEvent(event);
    } catch (...) {
      Console::WriteException(std::current_exception(), "an animation event");
    }
  }
}

}  // namespace Pellix::inline Platform
