#pragma once

#include <optional>

#include "entities/entity.h"
#include "entities/system.h"
#include "platform/math/vector.h"
#include "platform/shapes/collider.h"

namespace Vantor {

/// A character's target: a character, a piece of an object, or scenery.
class TargetSimComponent final : public CustomComponent<TargetSimComponent> {
 public:
  /// An invalid target counts as none. A change sends `TargetChanged`.
  void SetTarget(Entity* target);
  /// The same, with the point of the hit.
  void SetTarget(Entity* target, const Vector3& hit_location, const Ref<Collider>& hit_collider);
  void ClearTarget() { SetTarget(nullptr); }
  /// Takes over the target of a team member, without an event.
  void SyncWith(const TargetSimComponent& other);

  /// Null for none.
  Entity* GetTarget() const { return state_.Target.Get(); }
  bool IsCurrentTargetValid() const;
  /// From the target's position, which may be in the air, to the point aimed at.
  const Vector3& GetHitOffset() const { return state_.HitOffset; }
  void SetHitOffset(const Vector3& offset);
  const Ref<Collider>& GetHitCollider() const { return state_.HitCollider; }
  bool IsAimingAtHeadOf(const Entity& target) const;
  /// Grows with each change of the target.
  int GetVersion() const { return state_.Version; }

  // The last character that was the target, and the last offset on any; they stay when the aim
  // moves on.
  Entity* GetLatestTarget() const { return state_.LatestTarget.Get(); }
  void SetLatestTarget(Entity* target) { state_.LatestTarget = target; }
  const Vector3& GetLatestHitOffset() const { return state_.LatestHitOffset; }
  void SetLatestHitOffset(const Vector3& offset) { state_.LatestHitOffset = offset; }

  /// A player's eye, or else the muzzle.
  Vector3 GetAimOrigin() const;
  const Vector3& GetAimDirection() const { return state_.AimDirection; }
  /// Each step begins with this.
  void SetAimDirection(const Vector3& direction);
  /// Searched once for each direction that is set.
  Entity* GetEnemyClosestToAim() const;

  float GetTargetRange() const { return state_.TargetRange; }
  float GetTargetRangeSqr() const { return state_.TargetRange * state_.TargetRange; }
  void SetTargetRange(float range) { state_.TargetRange = range; }

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity&) override { state_ = {}; }
  void TakeTarget(Entity* target);

  struct {
    int Version = 0;
    float TargetRange = 0;
    EntityHandle Target;
    EntityHandle LatestTarget;
    Vector3 HitOffset;
    Vector3 LatestHitOffset;
    Ref<Collider> HitCollider;
    Vector3 AimDirection;
    mutable std::optional<EntityHandle> EnemyClosestToAim;
  } state_;
};

/// Finds each character's target by a ray to the point at which it looks. Players on other machines
/// hit the targets that they see there. Entities need a look and a target component.
class ArenaTargetingSimSystem final : public SimSystem {
 public:
  ArenaTargetingSimSystem() : SimSystem(SystemId::ArenaTargetingSim) {}

  /// For an entity whose aim has changed after this system's step, and which may fire before the
  /// next.
  static void FindTarget(Entity& entity);

 private:
  void OnEntityAdded(Entity& entity) override;
  void OnSystemIterBegin() override;
  void OnSystemSimTime(uint32_t, Entity& entity) override { FindTarget(entity); }
};

}  // namespace Vantor
