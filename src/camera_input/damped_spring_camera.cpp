/*
 * Drives a camera by three springs on each tick of real physics time. Setters and `Pan` only
 * change the springs, and `OnTruePhysicsTime` carries the result over to the camera and tells
 * subclasses about it.
 */
#include "camera_input/damped_spring_camera.h"

#include "core/host/service.h"
#include "core/time/true_time_engine.h"

namespace Pellix {

DampedSpringCamera::DampedSpringCamera(const CameraSetup& setup) : WorldCamera(setup) {
  // Starts the springs at the camera's present state, so that the first tick doesn't pull it
  // elsewhere.
  PositionCameraEye(GetPosition());
  PositionPointOfInterest(GetPosition() + GetCamTransform()->GetForward());
  PositionFieldOfView(GetCam()->GetFieldOfView());
  Service::GetTrueTime().RegisterPhysicsTimeObserver(this);
}

DampedSpringCamera::~DampedSpringCamera() {
  Service::GetTrueTime().UnregisterPhysicsTimeObserver(this);
}

void DampedSpringCamera::Pan(const Vector3& amount, bool is_immediate) {
  for (DampedSpring* spring : {&springs_.Eye, &springs_.Poi}) {
    spring->SetAnchor(spring->GetAnchor() + amount);
    // Jumps to the anchor and so also skips the rest of a running move: with position 4 and anchor
    // 10, a pan by 2 leads to 12, not 6.
    if (is_immediate) spring->SetPosition(spring->GetAnchor());
  }
}

bool DampedSpringCamera::IsMoving() const {
  return springs_.Eye.IsMoving() || springs_.Poi.IsMoving() || springs_.Fov.IsMoving();
}

void DampedSpringCamera::StopMoving() {
  for (DampedSpring* spring : {&springs_.Eye, &springs_.Poi, &springs_.Fov}) spring->StopMoving();
}

void DampedSpringCamera::OnTruePhysicsTime(float dt) {
  if (IsPaused || !IsMoving()) return;
  if (springs_.Eye.IsMoving() || springs_.Poi.IsMoving()) {
    springs_.Eye.Move(dt);
    springs_.Poi.Move(dt);
    GetCamTransform()->SetLocalPosition(springs_.Eye.GetPosition());
    // Follows the change of position, because the direction to the point depends on where the
    // camera stands.
    LookAt(springs_.Poi.GetPosition());
  }
  const bool was_zooming = springs_.Fov.IsMoving();
  springs_.Fov.Move(dt);
  // Checked before `OnFieldOfViewChanged`, which may start the springs again.
  const bool has_stopped = !IsMoving();
  if (was_zooming) {
    GetCam()->SetFieldOfView(GetCurrentFieldOfViewPosition());
    OnFieldOfViewChanged();
  }
  // Reached once per move, on the tick in which the last spring comes to rest. A call of
  // `StopMoving` from outside doesn't lead here.
  if (has_stopped) OnStoppedMoving();
}

}  // namespace Pellix
