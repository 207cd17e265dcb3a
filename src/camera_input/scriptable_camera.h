#pragma once

#include <optional>
#include <span>

#include "camera_input/camera_tour.h"
#include "camera_input/damped_spring_camera.h"

namespace Pellix {

/// A camera that scripts and cinematics can take from its own logic, and give back.
class ScriptableCamera : public DampedSpringCamera {
 public:
  using DampedSpringCamera::DampedSpringCamera;

  /// True while the camera's own logic controls it.
  bool HasControl() const { return !stored_; }
  /// Takes the camera from its own logic. Stores the camera's destination, unless the camera was
  /// already taken.
  void TakeControl();
  /// How often control was taken. If it has changed since a caller's `TakeControl`, another owner
  /// has the camera now.
  int GetTakeCount() const { return take_count_; }
  /// Gives the camera back to its own logic. The camera moves smoothly to the stored
  /// destination.
  void GiveControl();
  /// Moves to the stored destination, without giving the camera back.
  void ReturnToStoredState(EasingMethod method);

  // `SetCameraEye` and `SetPointOfInterest` end a tour.
  void SetCameraEye(const Vector3& point, EasingMethod method);
  void SetPointOfInterest(const Vector3& point, EasingMethod method);
  void SetFieldOfView(float degrees, EasingMethod method);

  /// Ends a running tour, even if the arguments are invalid, which is logged.
  void Tour(std::span<const Vector3> eye_points, std::span<const Vector3> poi_points,
            EasingMethod method, float units_per_second);
  void StopTour() { tour_.reset(); }

 protected:
  void OnTruePhysicsTime(float dt) override;
  /// Called just before the camera's own logic loses control.
  virtual void OnControlTaken() {}

 private:
  void FollowTour();

  std::optional<Springs> stored_;
  int take_count_ = 0;
  std::optional<CameraTour> tour_;
};

}  // namespace Pellix
