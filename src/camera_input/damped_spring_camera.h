#pragma once

#include "camera_input/damped_spring.h"
#include "camera_input/engine_camera.h"
#include "core/time/time_observers.h"

namespace Pellix {

/// A camera whose eye, point of interest and field of view are each moved by a spring. The springs
/// use real time, so slow motion does not make the camera sluggish.
class DampedSpringCamera : public WorldCamera, private ITruePhysicsTimeObserver {
 public:
  explicit DampedSpringCamera(const CameraSetup& setup);
  ~DampedSpringCamera() override;

  // `Anchor` functions move smoothly to the value, `Position` functions at once.
  void AnchorCameraEye(const Vector3& point) { springs_.Eye.SetAnchor(point); }
  void AnchorPointOfInterest(const Vector3& point) { springs_.Poi.SetAnchor(point); }
  void AnchorFieldOfView(float degrees) { springs_.Fov.SetAnchor({0, 0, degrees}); }
  void PositionCameraEye(const Vector3& point) { springs_.Eye.Place(point); }
  void PositionPointOfInterest(const Vector3& point) { springs_.Poi.Place(point); }
  void PositionFieldOfView(float degrees) { springs_.Fov.Place({0, 0, degrees}); }

  Vector3 GetCurrentCameraEyeAnchor() const { return springs_.Eye.GetAnchor(); }
  Vector3 GetCurrentPointOfInterestAnchor() const { return springs_.Poi.GetAnchor(); }
  float GetCurrentFieldOfViewAnchor() const { return springs_.Fov.GetAnchor().Z; }
  Vector3 GetCurrentCameraEyePosition() const { return springs_.Eye.GetPosition(); }
  Vector3 GetCurrentPointOfInterestPosition() const { return springs_.Poi.GetPosition(); }
  float GetCurrentFieldOfViewPosition() const { return springs_.Fov.GetPosition().Z; }

  /// Moves the eye and the point of interest by the same amount.
  void Pan(const Vector3& amount, bool is_immediate);
  bool IsMoving() const;
  void StopMoving();

  /// While true, the springs keep their positions.
  bool IsPaused = false;

 protected:
  struct Springs {
    DampedSpring Eye;
    DampedSpring Poi;
    /// The spring's z is the angle in degrees.
    DampedSpring Fov;
  };

  void OnTruePhysicsTime(float dt) override;
  virtual void OnFieldOfViewChanged() {}
  virtual void OnStoppedMoving() {}

  Springs springs_;

 private:
  void OnTruePhysicsTimeSkipped(float) override {}
};

}  // namespace Pellix
