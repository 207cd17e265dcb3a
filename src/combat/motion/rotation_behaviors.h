#pragma once

#include "entities/movement/rotation_components.h"
#include "entities/nodes/node_network.h"

namespace Vantor {

class MechoidRotationSimBehavior final : public BaseRotationSimBehavior {
 public:
  void UpdateDestination(const Entity& entity, RotationSimComponent& rotation) override;
};

class WalkerRotationSimBehavior final : public BaseRotationSimBehavior {
 public:
  void UpdateDestination(const Entity& entity, RotationSimComponent& rotation) override;
};

class VehicleRotationSimBehavior final : public BaseRotationSimBehavior {
 public:
  void UpdateDestination(const Entity& entity, RotationSimComponent& rotation) override;
};

/// Decides in which direction a humanoid faces, depending on what it does.
class HumanoidRotationSimBehavior final : public BaseRotationSimBehavior {
 public:
  explicit HumanoidRotationSimBehavior(bool faces_aiming_direction)
      : faces_aiming_direction_(faces_aiming_direction) {}

  void UpdateDestination(const Entity& entity, RotationSimComponent& rotation) override;
  std::optional<Vector3> GetViewDirection(const Entity& entity) const override;
  bool FacesAimingDirection() const override { return faces_aiming_direction_; }

  /// Whether an entity in cover is turned to the left of the direction in which its cover spot
  /// faces. While the entity moves, the direction of its movement counts. Empty if the entity
  /// doesn't use a cover spot of the type `type`.
  static std::optional<bool> TryGetFacingDirection(const Entity& entity, NodePointType type);

 private:
  void AddState(StateHash& hash) const override;
  /// The action or state that determines in which direction the entity faces.
  enum class Modifier { None, Incapacitated, MeleeAttack, MeleeDefense, Ability, Enroute };
  static Modifier GetModifier(const Entity& entity);

  void FollowWay(const Entity& entity, RotationSimComponent& rotation);
  void FaceSpot(const Entity& entity, RotationSimComponent& rotation) const;
  /// The direction to face for aiming; empty if there is none.
  std::optional<Vector3> GetLookDirection(const Entity& entity) const;

  bool faces_aiming_direction_;
  bool was_moving_ = false;
  bool has_aimed_ = false;
  bool was_reversed_ = false;
};

}  // namespace Vantor
