#pragma once

#include <string_view>
#include <vector>

#include "core/host/tickers.h"
#include "platform/animation/animator.h"
#include "ui/framework/anim_command.h"
#include "ui/framework/controls/geometry_control.h"

namespace Pellix::inline UI::inline Controls {

/// An animated model. Commands to its animator are queued while the model or its controller loads,
/// until the control is enabled. Enabling also waits for both loads, so that the model is never
/// seen in its bind pose.
class GeometryAnimationControl : public GeometryControl, public IAnimator {
 public:
  using GeometryControl::GeometryControl;
  using GeometryControl::SetAsset;

  /// With a `controller_name`, the control is disabled until the model and that controller have
  /// loaded, and then enabled if the last call of `SetEnabled` asked for it.
  void SetAsset(std::string_view asset_name, std::string_view controller_name,
                const std::vector<Attachment>& attachments, std::function<void()> on_loaded);
  void DestroyAsset() override;
  void SetEnabled(bool enabled) override;

  void SetAnimatorTrigger(std::string_view name) final { Give(AnimCommand::SetupTrigger(name)); }
  void ResetAnimatorTrigger(std::string_view name) final {
    Give(AnimCommand::SetupResetTrigger(name));
  }
  void SetAnimatorInteger(std::string_view name, int value) final {
    Give(AnimCommand::SetupInt(name, value));
  }
  void SetAnimatorFloat(std::string_view name, float value) final {
    Give(AnimCommand::SetupFloat(name, value));
  }
  void SetAnimatorBool(std::string_view name, bool value) final {
    Give(AnimCommand::SetupBool(name, value));
  }
  bool HasAnimator() const final { return static_cast<bool>(animator_); }

 protected:
  void RefreshEnabledState() override;
  void OnAssetChanged() override;

 private:
  bool IsReady() const { return GetModel() && !is_controller_loading_; }
  void TrySetAnimatorController();
  void Give(AnimCommand command);

  Ref<Animator> animator_;
  AssetHandle controller_;
  bool is_controller_loading_ = false;
  bool is_enabled_pending_animator_ = false;
  std::vector<AnimCommand> queued_commands_;
};

/// Renders its model for a few frames, and then keeps only the texture.
class GeometrySnapshotControl final : public GeometryAnimationControl {
 public:
  using GeometryAnimationControl::GeometryAnimationControl;

 private:
  static constexpr int WAIT_FRAMES = 4;

  void OnRenderControl(bool render) override;

  int frames_left_ = 0;
  TrueFrameTicker frames_;
};

}  // namespace Pellix::inline UI::inline Controls
