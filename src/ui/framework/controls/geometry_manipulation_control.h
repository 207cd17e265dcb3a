#pragma once

#include <deque>
#include <functional>
#include <optional>

#include "camera_input/damped_spring.h"
#include "camera_input/input_observer.h"
#include "entities/entity.h"
#include "platform/system/subscription.h"
#include "ui/framework/controls/geometry_animation_control.h"

namespace Pellix::inline UI::inline Controls {

/// A model that players turn by dragging across its image. Once released, it turns a little more.
class GeometryManipulationControl final : public GeometryAnimationControl, private IInputObserver {
 public:
  /// Returns the degrees by which the model turns by itself in a frame of `dt` seconds.
  using IdleTurn = std::function<float(const SceneObject& model, float dt)>;

  /// `frame` must accept touches. `idle_turn` may be empty.
  GeometryManipulationControl(ITextureImage& frame, int camera_depth, int camera_layer,
                              float field_of_view, CameraLocator& locator, IdleTurn idle_turn = {});
  ~GeometryManipulationControl() override;

 private:
  /// Degrees for a drag across the whole screen.
  static constexpr float ROTATION_SENSITIVITY = 2000;
  /// When released, the model keeps turning by the difference between the first and the last of its
  /// `EASING_HISTORY` latest angles.
  static constexpr size_t EASING_HISTORY = 5;

  struct Press {
    int Id;
    float Angle;
    /// The x coordinate from which the drag counts; empty until the touch has moved.
    std::optional<float> OriginX = {};
  };

  void RefreshEnabledState() override;
  void OnAssetChanged() override;
  void SetListening(bool listens);
  void Move(float dt);

  EatResponse OnPress(const TouchInfo& touch) override;
  EatResponse OnDrag(const TouchInfo& touch) override;
  EatResponse OnRelease(const TouchInfo& touch) override;
  bool IsTracked(const TouchInfo& touch) const;

  IdleTurn idle_turn_;
  EntityHandle entity_;  // Identifies touches on the image.
  /// The spring's y is the model's yaw.
  DampedSpring angle_spring_{{.Mass = 2, .K = 140}};
  std::optional<Press> press_;
  std::deque<float> easing_angles_;
  Subscription touches_;
  TruePhysicsTicker steps_;
  ViewFrameTicker frames_;
};

}  // namespace Pellix::inline UI::inline Controls
