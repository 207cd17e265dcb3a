#pragma once

#include <functional>
#include <optional>

#include "combat/projectiles/projectile_hit.h"
#include "combat/projectiles/projectile_movement.h"
#include "entities/entity.h"
#include "entities/system.h"

namespace Vantor {

struct ProjectileProtectionVolume;

/// A flying shot. In flight it only collides with protections: its victim was chosen when it was
/// fired, or is determined by its area when it arrives.
class ProjectileSimComponent final : public CustomComponent<ProjectileSimComponent> {
 public:
  /// Seconds for which it stays when it is done, so that its view can finish.
  static constexpr float POST_HIT_TIME = 2;

  /// The entity needs a location, which this moves to the start.
  void Initialize(ProjectileEntity& projectile, const ProjectileShot& shot);
  /// One step, in seconds. In the end it gives its entity back to the `ProjectileManager`.
  void Update(float dt);

  /// The shooter, or the character that has deflected it last.
  Entity* GetSource() const { return state_.Source.Get(); }
  /// The target that it follows; null if it flies to a fixed point.
  Entity* GetTarget() const { return state_.Target.Get(); }
  bool IsFrozen() const { return state_.IsFrozen; }
  /// Flight and hit are over.
  bool IsDone() const { return state_.IsDone; }

 private:
  void AddState(StateHash& hash) const override;
  void OnDetached(Entity&) override { state_ = {}; }

  /// Begins a flight. `end` includes the offset.
  void UpdateData(Entity* source, const Vector3& start, const Vector3& hit_offset,
                  const Vector3& end, Entity* target);
  void Follow(Entity* target);
  void Move(float dt);
  void Hit();
  /// Spawns the object that it leaves behind, upright and facing in the direction of flight.
  void SpawnObject(const Vector3& position) const;
  /// If it has hit a protection on its way from `start`, moves it back to that point.
  void StopAtProtection(const Vector3& start);
  const ProjectileProtectionVolume* FindProtection(const Vector3& position) const;
  /// False if the projectile was stopped or removed.
  bool CheckForProjectileProtection();
  void ProcessDeflection(const ProjectileProtectionVolume& protection);

  struct {
    ProjectileEntity* Projectile = nullptr;
    ProjectileCourse Course;
    ProjectileMovement Movement;
    /// Gone once it is dealt.
    std::optional<ProjectileHitBehaviour> HitBehaviour;
    EntityHandle Source;
    EntityHandle Target;
    Vector3 HitOffset;
    bool IsFrozen = false;
    /// Results of the last move.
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
