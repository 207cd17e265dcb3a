/*
 * Lets a finger turn the model around its vertical axis by way of a damped spring. A press on the
 * image's entity starts tracking, drags place the spring, and a physics step copies the spring's
 * yaw to the model and records it. The release moves the spring's anchor on by the recorded
 * difference, so the model coasts. Input, physics steps and idle turning are started and stopped
 * together as the control is enabled or disabled.
 */
#include "ui/framework/controls/geometry_manipulation_control.h"

#include <utility>

#include "camera_input/input_manager.h"
#include "core/host/service.h"
#include "entities/entity_asset_manager.h"
#include "platform/rendering/screen.h"

namespace Pellix::inline UI::inline Controls {

GeometryManipulationControl::GeometryManipulationControl(ITextureImage& frame, int camera_depth,
                                                         int camera_layer, float field_of_view,
                                                         CameraLocator& locator, IdleTurn idle_turn)
    : GeometryAnimationControl(frame, camera_depth, camera_layer, field_of_view, locator),
      idle_turn_(std::move(idle_turn)),
      entity_(&Service::GetAssetManager().CreateEntity()) {
  frame.SetEntity(entity_.Get());
  // The control starts out enabled, and `RefreshEnabledState` has not run yet. `idle_turn_` must
  // be set by now, as it decides whether `frames_` starts.
  SetListening(true);
}

GeometryManipulationControl::~GeometryManipulationControl() {
  if (Entity* entity = entity_.Get()) Service::GetAssetManager().DestroyEntity(*entity);
}

void GeometryManipulationControl::RefreshEnabledState() {
  GeometryAnimationControl::RefreshEnabledState();
  // `SetUpAsset` also leads here for each new model, so `SetListening` has to accept repeated
  // calls with the same value.
  SetListening(IsEnabled());
}

void GeometryManipulationControl::SetListening(bool listens) {
  if (listens == steps_.IsRunning()) return;
  press_.reset();
  if (!listens) {
    touches_.End();
    steps_.Stop();
    return frames_.Stop();
  }
  touches_ = Service::GetUserInput().RegisterObserver(static_cast<IInputObserver*>(this),
                                                      InputLayer::UIElements);
  steps_.Start([this](float dt) { Move(dt); });
  if (!idle_turn_) return;
  frames_.Start([this](float dt) {
    if (!GetModel()) return;
    // Moving the anchor rather than the position lets the idle turn add up with a fling.
    angle_spring_.SetAnchor(angle_spring_.GetAnchor() + Vector3{0, idle_turn_(*GetModel(), dt), 0});
  });
}

void GeometryManipulationControl::OnAssetChanged() {
  GeometryAnimationControl::OnAssetChanged();
  if (!GetModel()) return;
  const Vector3 upright = {0, GetModel()->GetLocalEulerAngles().Y, 0};
  GetModel()->SetLocalEulerAngles(upright);
  // The spring takes over the new model's yaw, including one set by `RotateAsset` during the load.
  // Otherwise the next step would turn the model to the yaw of its predecessor.
  angle_spring_.SetPosition(upright);
  angle_spring_.StopMoving();
  easing_angles_.clear();
}

void GeometryManipulationControl::Move(float dt) {
  if (!angle_spring_.IsMoving()) return;
  angle_spring_.Move(dt);
  const float yaw = angle_spring_.GetPosition().Y;
  if (press_) easing_angles_.push_back(yaw);
  if (easing_angles_.size() > EASING_HISTORY) easing_angles_.pop_front();
  if (GetModel()) GetModel()->SetLocalEulerAngles({0, yaw, 0});
}

EatResponse GeometryManipulationControl::OnPress(const TouchInfo& touch) {
  // The release of a touch is not reported if the input was disabled meanwhile.
  if (press_ && (press_->Id == touch.Id || !Service::GetUserInput().IsPressed(press_->Id))) {
    press_.reset();
  }
  // Only one finger is followed; a second one is ignored while the first is down. Pressing also
  // stops a model that is still coasting.
  if (!press_ && touch.Target == entity_.Get()) {
    press_ = {touch.Id, GetModel() ? GetModel()->GetLocalEulerAngles().Y : 0};
    angle_spring_.StopMoving();
    easing_angles_.clear();
  }
  return EatResponse::NotEaten;
}

EatResponse GeometryManipulationControl::OnDrag(const TouchInfo& touch) {
  if (!IsTracked(touch)) return EatResponse::NotEaten;
  if (!press_->OriginX) {
    // The distance that made the touch a drag does not count, or the model would jump.
    const Vector2 back = touch.LastPosition - touch.Position;
    if (Length(back) == 0) return EatResponse::NotEaten;
    // Places the origin one pixel back along the move. From 700 to 680 it is 681, so at 640 on a
    // screen 1334 wide the model has turned by 2000 * 41 / 1334, about 61 degrees.
    press_->OriginX = touch.Position.X + back.X / Length(back);
  }
  const float way = (touch.Position.X - *press_->OriginX) / static_cast<float>(Screen::GetWidth());
  angle_spring_.Place({0, press_->Angle - ROTATION_SENSITIVITY * way, 0});
  return EatResponse::NotEaten;
}

EatResponse GeometryManipulationControl::OnRelease(const TouchInfo& touch) {
  if (!IsTracked(touch)) return EatResponse::NotEaten;
  press_.reset();
  // Angles from 1.5 to 61.5 give a fling of 60 degrees. A press without recorded angles gives
  // none.
  const float fling = easing_angles_.empty() ? 0 : easing_angles_.back() - easing_angles_.front();
  angle_spring_.SetAnchor(angle_spring_.GetAnchor() + Vector3{0, fling, 0});
  return EatResponse::NotEaten;
}

bool GeometryManipulationControl::IsTracked(const TouchInfo& touch) const {
  return press_ && press_->Id == touch.Id && touch.Target == entity_.Get();
}

}  // namespace Pellix::inline UI::inline Controls
