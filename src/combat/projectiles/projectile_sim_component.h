#pragma once

#include <functional>
#include <optional>

#include "combat/projectiles/projectile_hit.h"
#include "combat/projectiles/projectile_movement.h"
#include "entities/entity.h"
#include "entities/system.h"

namespace Vantor {

struct ProjectileProtectionVolume;

/// A shot under way. It meets nothing in flight but protections: whom it hits was settled when it
/// was fired, or is settled by its area when it arrives.
class ProjectileSimComponent final : public CustomComponent<ProjectileSimComponent> {
 public:
  /// Seconds for which it stays when it is done, so that its view can finish.
  static constexpr float POST_HIT_TIME = 2;

  /// The entity needs a location, which this moves to the start.
  void Initialize(ProjectileEntity& projectile, const ProjectileShot& shot);
  /// One step, in seconds. In the end it gives its entity back to the `ProjectileManager`.
  void Update(float dt);

  /// The shooter, or who has deflected it last.
  Entity* GetSource() const { return state_.Source.Get(); }
  /// Whom it follows; null if it flies to a fixed point.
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
  /// What it leaves behind, upright and facing as it flew.
  void SpawnObject(const Vector3& position) const;
  /// Puts it where it has met a protection on its way from there, if it has.
  void StopAtProtection(const Vector3& start);
  const ProjectileProtectionVolume* FindProtection(const Vector3& position) const;
  /// False if the projectile is held, or gone.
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
    /// As the last move has said.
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
