#pragma once

#include <optional>

#include "entities/entity.h"
#include "entities/system.h"
#include "platform/math/vector.h"
#include "platform/shapes/collider.h"

namespace Vantor {

/// The target at which a character aims. It can be a character, a piece of an object, or scenery.
class TargetSimComponent final : public CustomComponent<TargetSimComponent> {
 public:
  /// A target that is dead, benched or not targetable is treated as null. Sends `TargetChanged` if
  /// the target changes.
  void SetTarget(Entity* target);
  /// Like `SetTarget(target)`, but also sets the point (in world space) and the collider at which
  /// the character aims.
  void SetTarget(Entity* target, const Vector3& hit_location, const Ref<Collider>& hit_collider);
  void ClearTarget() { SetTarget(nullptr); }
  /// Copies the target of another character of the tag team. Sends no event.
  void SyncWith(const TargetSimComponent& other);

  /// Null if there is no target or it was destroyed.
  Entity* GetTarget() const { return state_.Target.Get(); }
  bool IsCurrentTargetValid() const;
  /// The point aimed at, relative to the target's position.
  const Vector3& GetHitOffset() const { return state_.HitOffset; }
  void SetHitOffset(const Vector3& offset);
  const Ref<Collider>& GetHitCollider() const { return state_.HitCollider; }
  bool IsAimingAtHeadOf(const Entity& target) const;
  /// Incremented when `SetTarget` changes the target.
  int GetVersion() const { return state_.Version; }

  // The last character that was a target, and the last hit offset. They are kept when the target is
  // cleared.
  Entity* GetLatestTarget() const { return state_.LatestTarget.Get(); }
  void SetLatestTarget(Entity* target) { state_.LatestTarget = target; }
  const Vector3& GetLatestHitOffset() const { return state_.LatestHitOffset; }
  void SetLatestHitOffset(const Vector3& offset) { state_.LatestHitOffset = offset; }

  /// The start of the aiming ray. Players aim from their camera, bots from their eye, and others
  /// from the height of their weapon.
  Vector3 GetAimOrigin() const;
  const Vector3& GetAimDirection() const { return state_.AimDirection; }
  /// Sets the direction in which the character aims. Call this before searching for the character's
  /// target.
  void SetAimDirection(const Vector3& direction);
  /// The enemy that is closest to the line of aim. The result is cached until the next
  /// `SetAimDirection`.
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

/// Finds each character's target by a ray toward the point at which it looks. Remote players hit
/// what their device shows (lag compensation). Entities must have a look and a target component.
class ArenaTargetingSimSystem final : public SimSystem {
 public:
  ArenaTargetingSimSystem() : SimSystem(SystemId::ArenaTargetingSim) {}

  /// Updates the target of one entity immediately. Call this if the entity's aim has changed and it
  /// may fire before the next step.
  static void FindTarget(Entity& entity);

 private:
  void OnEntityAdded(Entity& entity) override;
  void OnSystemIterBegin() override;
  void OnSystemSimTime(uint32_t, Entity& entity) override { FindTarget(entity); }
};

}  // namespace Vantor
