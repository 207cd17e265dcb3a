#pragma once

#include <functional>
#include <optional>

#include "combat/projectiles/projectile_hit.h"
#include "combat/projectiles/projectile_movement.h"
#include "entities/entity.h"
#include "entities/system.h"

namespace Vantor {

struct ProjectileProtectionVolume;

/// Moves a projectile and triggers its hit. In flight it only collides with shields (see
/// `ProjectileProtection`), not with characters.
class ProjectileSimComponent final : public CustomComponent<ProjectileSimComponent> {
 public:
  /// Seconds until a finished projectile is removed, so that its visual effects can end.
  static constexpr float POST_HIT_TIME = 2;

  /// Starts the projectile's flight. The projectile's entity must have a location.
  void Initialize(ProjectileEntity& projectile, const ProjectileShot& shot);
  /// Runs one simulation step. `dt` is in seconds. May remove the projectile, which detaches this
  /// component.
  void Update(float dt);

  /// The shooter, or the last character that has deflected the projectile.
  Entity* GetSource() const { return state_.Source.Get(); }
  /// The target that the projectile follows; null if it flies to a fixed point.
  Entity* GetTarget() const { return state_.Target.Get(); }
  bool IsFrozen() const { return state_.IsFrozen; }
  /// Whether the projectile has arrived and its damage was dealt.
  bool IsDone() const { return state_.IsDone; }

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity&) override { state_ = {}; }

  /// Starts a new flight to `end`. `hit_offset`: the vector from the target's position to the point
  /// aimed at; `end` already includes it.
  void UpdateData(Entity* source, const Vector3& start, const Vector3& hit_offset,
                  const Vector3& end, Entity* target);
  void Follow(Entity* target);
  void Move(float dt);
  void Hit();
  /// Spawns the object that the projectile's content row defines as `HitSpawnId`.
  void SpawnObject(const Vector3& position) const;
  /// If the projectile has flown through a protection (shield) in this step, moves it back into the
  /// protection. `start`: where the projectile was before the step.
  void StopAtProtection(const Vector3& start);
  const ProjectileProtectionVolume* FindProtection(const Vector3& position) const;
  /// Stops or deflects the projectile if it is inside a protection (shield). Returns false if the
  /// projectile is stopped or was removed.
  bool CheckForProjectileProtection();
  void ProcessDeflection(const ProjectileProtectionVolume& protection);

  struct {
    ProjectileEntity* Projectile = nullptr;
    ProjectileCourse Course;
    ProjectileMovement Movement;
    /// Deals the projectile's damage; empty if there is none, or if it was already dealt.
    std::optional<ProjectileHitBehaviour> HitBehaviour;
    EntityHandle Source;
    EntityHandle Target;
    Vector3 HitOffset;
    bool IsFrozen = false;
    /// Whether the projectile has reached its target in the last movement step.
    bool IsHitTriggered = false;
    bool IsMovementDone = false;
    bool IsDone = false;
    float PostHitTime = 0;
    std::function<void(const Vector3&)> OnHit;
    std::function<void()> OnReachDestination;
  } state_;
};

class ProjectileSimSystem final : public SimSystem {
 public:
  ProjectileSimSystem() : SimSystem(SystemId::ProjectileSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

}  // namespace Vantor
