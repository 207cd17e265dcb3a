/*
 * Runs a geometry model whose animator controller is loaded separately from the asset. The asset
 * change and the controller callback both end in TrySetAnimatorController, which does nothing
 * until IsReady. Until then an enable request is remembered in is_enabled_pending_animator_ and
 * animator commands wait in queued_commands_, which RefreshEnabledState replays.
 * GeometrySnapshotControl instead counts frames after a render request and then releases its asset
 * and camera.
 */
#include "ui/framework/controls/geometry_animation_control.h"

#include <utility>

#include "core/host/service.h"
#include "core/logging/debug.h"

namespace Pellix::inline UI::inline Controls {

void GeometryAnimationControl::SetAsset(std::string_view asset_name,
                                        std::string_view controller_name,
                                        const std::vector<Attachment>& attachments,
                                        std::function<void()> on_loaded) {
  SetAsset(asset_name, std::move(on_loaded), attachments);
  if (controller_name.empty()) return;
  // The qualified call disables the model while its controller loads but leaves
  // is_enabled_pending_animator_ alone, so an earlier enable request survives.
  GeometryControl::SetEnabled(false);
  is_controller_loading_ = true;
  const auto on_controller = [this](const Ref<EngineObject>&) {
    is_controller_loading_ = false;
    TrySetAnimatorController();
  };
  controller_ = Service::GetAssets().Load(controller_name, on_controller, Patience::UntilAnswered);
}

void GeometryAnimationControl::DestroyAsset() {
  GeometryControl::DestroyAsset();
  controller_ = {};
  is_controller_loading_ = false;
}

void GeometryAnimationControl::SetEnabled(bool enabled) {
  is_enabled_pending_animator_ = enabled;
  // Disabling takes effect at once; enabling before IsReady just records the wish for
  // TrySetAnimatorController to apply.
  if (!enabled || IsReady()) GeometryControl::SetEnabled(enabled);
}

void GeometryAnimationControl::OnAssetChanged() {
  animator_ = GetModel() ? GetModel()->Get<Animator>() : nullptr;
  // Without an animator the waiting commands have nothing to act on, so they are dropped.
  if (!animator_) queued_commands_.clear();
  TrySetAnimatorController();
}

void GeometryAnimationControl::TrySetAnimatorController() {
  if (!IsReady()) return;
  // If the controller could not be loaded, the model keeps its own.
  const auto controller = As<AnimatorController>(controller_.Get());
  if (animator_ && controller) animator_->SetController(controller);
  GeometryControl::SetEnabled(IsEnabled() || is_enabled_pending_animator_);
}

void GeometryAnimationControl::RefreshEnabledState() {
  GeometryControl::RefreshEnabledState();
  if (!IsEnabled() || !animator_) return;
  // The queue is emptied before the loop, so Give can push a command back onto queued_commands_
  // without disturbing the iteration.
  for (AnimCommand& command : std::exchange(queued_commands_, {})) Give(std::move(command));
}

void GeometryAnimationControl::Give(AnimCommand command) {
  // A command that comes too early is kept, not lost; one whose parameter the animator lacks is
  // logged below and dropped.
  if (!animator_ || !IsReady()) return queued_commands_.push_back(std::move(command));
  // In the order of `AnimCommandKind`.
  constexpr std::string_view kKinds[] = {"trigger", "trigger", "integer", "float", "bool"};
  const std::string& name = command.Name;
  if (!animator_->HasParameter(name)) {
    return Debug::LogWarningFormat("Animator {0} {1} not found in {2}",
                                   kKinds[static_cast<size_t>(command.Kind)], name, GetAssetName());
  }
  switch (command.Kind) {
    case AnimCommandKind::Trigger:
      return animator_->SetTrigger(name);
    case AnimCommandKind::ResetTrigger:
      return animator_->ResetTrigger(name);
    case AnimCommandKind::Integer:
      return animator_->SetInteger(name, command.IntegerValue);
    case AnimCommandKind::Float:
      return animator_->SetFloat(name, command.FloatValue);
    case AnimCommandKind::Bool:
      return animator_->SetBool(name, command.BoolValue);
  }
}

void GeometrySnapshotControl::OnRenderControl(bool render) {
  // Turning rendering off cancels the countdown, so the asset and camera are not destroyed by it.
  if (!render) return frames_.Stop();
  frames_left_ = WAIT_FRAMES;
  frames_.Start([this](float) {
    // The test uses the value before the decrement, so WAIT_FRAMES callbacks return early and the
    // next one cleans up: a count of 2 means cleanup on the third callback.
    if (frames_left_-- > 0) return;
    frames_.Stop();
    DestroyAsset();
    DestroyCamera();
  });
}

}  // namespace Pellix::inline UI::inline Controls
