/*
 * Lets outside code drive the spring camera and later hand it back. `stored_` is both the saved
 * state and the mark that control is taken. While a tour runs, each physics step moves the anchors
 * that the springs follow.
 */
#include "camera_input/scriptable_camera.h"

#include "core/logging/debug.h"

namespace Pellix {

void ScriptableCamera::TakeControl() {
  // Counted even if the camera is already taken, so an earlier owner can notice the new one.
  take_count_++;
  if (!HasControl()) return;
  // Called before the springs are stored, so changes that an override makes to them are kept.
  OnControlTaken();
  stored_ = springs_;
}

void ScriptableCamera::GiveControl() {
  if (HasControl()) return;
  StopTour();
  // Restores just the spring settings and anchors, not the whole springs, so that the camera
  // travels back instead of jumping.
  for (DampedSpring Springs::*spring : {&Springs::Eye, &Springs::Poi, &Springs::Fov}) {
    const DampedSpring& stored = *stored_.*spring;
    (springs_.*spring).SetSpring(stored.GetSpring());
    (springs_.*spring).SetAnchor(stored.GetAnchor());
  }
  stored_.reset();
}

void ScriptableCamera::ReturnToStoredState(EasingMethod method) {
  if (HasControl()) return;
  SetCameraEye(stored_->Eye.GetAnchor(), method);
  SetPointOfInterest(stored_->Poi.GetAnchor(), method);
  // The field of view is kept in the Z component, as `SetFieldOfView` writes it.
  SetFieldOfView(stored_->Fov.GetAnchor().Z, method);
}

void ScriptableCamera::SetCameraEye(const Vector3& point, EasingMethod method) {
  StopTour();
  springs_.Eye.GoTo(point, method);
}

void ScriptableCamera::SetPointOfInterest(const Vector3& point, EasingMethod method) {
  StopTour();
  springs_.Poi.GoTo(point, method);
}

void ScriptableCamera::SetFieldOfView(float degrees, EasingMethod method) {
  springs_.Fov.GoTo({0, 0, degrees}, method);
}

void ScriptableCamera::Tour(std::span<const Vector3> eye_points,
                            std::span<const Vector3> poi_points, EasingMethod method,
                            float units_per_second) {
  StopTour();
  const std::string fault = CameraTour::FindFault(eye_points, poi_points, units_per_second);
  if (!fault.empty()) return Debug::LogError(fault);
  springs_.Eye.SetEasingMethod(method);
  springs_.Poi.SetEasingMethod(method);
  tour_.emplace(eye_points, poi_points, units_per_second);
  FollowTour();
}

void ScriptableCamera::OnTruePhysicsTime(float dt) {
  DampedSpringCamera::OnTruePhysicsTime(dt);
  if (IsPaused || !tour_) return;
  tour_->Advance(dt);
  FollowTour();
}

void ScriptableCamera::FollowTour() {
  AnchorCameraEye(tour_->GetEye());
  AnchorPointOfInterest(tour_->GetPoi());
  // Comes last, since it discards `tour_`; the final anchors are already set.
  if (tour_->IsOver()) StopTour();
}

}  // namespace Pellix
