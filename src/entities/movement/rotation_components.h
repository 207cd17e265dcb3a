#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "entities/component_base.h"
#include "platform/math/quaternion.h"

namespace Vantor {

/// Where something faces, and where it is turning to. It only turns about the vertical axis. Speeds
/// are in degrees per second.
class Facing {
 public:
  const Quaternion& GetCurrentFacingRot() const { return current_; }
  const Quaternion& GetDestinationFacingRot() const { return destination_; }
  Vector3 GetCurrentFacingDir() const { return current_ * Vector3::Forward(); }
  Vector3 GetDestinationFacingDir() const { return destination_ * Vector3::Forward(); }
  bool IsRotating() const { return GetCurrentFacingDir() != GetDestinationFacingDir(); }

 protected:
  ~Facing() = default;

  /// Takes the shorter way, unless `to_the_right`.
  void Turn(float degrees, bool to_the_right);

  Quaternion current_;
  Quaternion destination_;
};

/// Decides where a character faces. Each body type, such as a humanoid or a vehicle, has its own
/// class.
class BaseRotationSimBehavior {
 public:
  virtual ~BaseRotationSimBehavior() = default;

  /// Sets the destination of `rotation`, the entity's component.
  virtual void UpdateDestination(const Entity& entity, RotationSimComponent& rotation) = 0;
  /// Where the model faces while the entity aims, without waiting for the next step. Empty if the
  /// model follows the simulation.
  virtual std::optional<Vector3> GetViewDirection(const Entity& entity) const {
    static_cast<void>(entity);
    return std::nullopt;
  }
  /// Whether a humanoid turns to where it aims. Has no meaning for other body types.
  virtual bool FacesAimingDirection() const { return true; }

  /// Whether the entity is turning around in the middle of a walk. It does so to the right.
  bool IsTurning180() const { return is_turning_180_; }
  /// Grows each time the entity begins to turn around in the middle of a walk.
  int GetVersion() const { return version_; }

  virtual void AddState(StateHash& hash) const;

 protected:
  bool is_turning_180_ = false;
  int version_ = 0;
};

/// Where a body faces in the simulation.
class RotationSimComponent final : public CustomComponent<RotationSimComponent>, public Facing {
 public:
  /// With `is_pitch_locked` the entity only faces horizontally. Without a `behavior` it turns only
  /// on explicit calls.
  void Initialize(float speed, const Vector3& facing, bool is_pitch_locked,
                  std::unique_ptr<BaseRotationSimBehavior> behavior);

  // A direction is ignored if it is too short, or if it is vertical and the pitch is locked.

  void SetCurrentFacing(const Vector3& direction);
  /// False if the direction is ignored.
  bool SetDestinationFacing(const Vector3& direction);

  float GetSpeed() const { return speed_; }
  void SetCurrentRotationSpeed(float speed) { speed_ = speed; }
  void ResetRotationSpeed() { speed_ = default_speed_; }

  bool IsPitchLocked() const { return is_pitch_locked_; }
  /// Null if the entity only turns on explicit calls.
  const BaseRotationSimBehavior* GetRotationFacingBehavior() const { return behavior_.get(); }

  /// Runs one step. `dt` is in milliseconds.
  void Update(uint32_t dt);

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;

  bool is_pitch_locked_ = false;
  float default_speed_ = 0;
  float speed_ = 0;
  std::unique_ptr<BaseRotationSimBehavior> behavior_;
};

/// Where the model on the screen faces. It turns a little in each frame, to where the simulation
/// wants it to face.
class RotationViewComponent final : public CustomComponent<RotationViewComponent>, public Facing {
 public:
  /// A direction without length changes nothing.
  void SetFacing(const Vector3& direction);
  /// Runs one frame. `dt` is in seconds.
  void Update(const RotationSimComponent& sim, float dt);
  /// Whether the model is turning around in the middle of a walk.
  bool IsTurning180() const { return is_turning_180_; }

 private:
  void OnDetached(Entity& entity) override;

  bool is_turning_180_ = false;
  /// The last seen version of the rotation behaviour.
  int version_ = 0;
};

}  // namespace Vantor
