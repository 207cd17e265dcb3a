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

  /// True while its own logic leads it.
  bool HasControl() const { return !stored_; }
  /// Stores its destination, unless it is already taken.
  void TakeControl();
  /// How often control was taken. If it has changed since one's own call, another owner has the
  /// camera now.
  int GetTakeCount() const { return take_count_; }
  /// It eases back to that, with its own springs.
  void GiveControl();
  /// Goes back to that, but stays taken.
  void ReturnToStoredState(EasingMethod method);

  // The first two end a tour.
  void SetCameraEye(const Vector3& point, EasingMethod method);
  void SetPointOfInterest(const Vector3& point, EasingMethod method);
  void SetFieldOfView(float degrees, EasingMethod method);

  /// Points that make no tour are logged.
  void Tour(std::span<const Vector3> eye_points, std::span<const Vector3> poi_points,
            EasingMethod method, float units_per_second);
  void StopTour() { tour_.reset(); }

 protected:
  void OnTruePhysicsTime(float dt) override;
  /// While it still has control.
  virtual void OnControlTaken() {}

 private:
  void FollowTour();

  std::optional<Springs> stored_;
  int take_count_ = 0;
  std::optional<CameraTour> tour_;
};

}  // namespace Pellix
