#pragma once

#include <memory>
#include <optional>

#include "entities/entity.h"

namespace Pellix {
class SimRand;
}

namespace Vantor {

class ProjectileEntity;
struct ProjectileShot;

/// Deals a projectile's damage. Some projectiles damage one entity, usually their target, even if
/// it has moved away. Others damage all enemies and destructible objects in an area.
class ProjectileHitBehaviour {
 public:
  /// Returns nothing if a script handles the shot's effect, or if the shot has neither a target nor
  /// an area.
  static std::optional<ProjectileHitBehaviour> SetupHitBehaviour(ProjectileEntity& projectile,
                                                                 const ProjectileShot& shot);
  /// Replaces shooter and target, for instance after a deflection. Both may be null.
  void UpdateHitBehaviour(Entity* source, Entity* target, bool is_headshot);
  /// Call this when the projectile begins to follow another target. `target` is null if the
  /// projectile no longer follows one.
  void ChangeTarget(Entity* target);

  void OnHit() const;

  void AddState(StateHash& hash) const;

 private:
  ProjectileHitBehaviour(ProjectileEntity& projectile, const ProjectileShot& shot);

  void HitVictim() const;
  void HitArea() const;
  bool IsValidAoeTarget(const Entity& target) const;
  void DamageEntity(Entity& target) const;

  ProjectileEntity* projectile_;
  std::shared_ptr<SimRand> rng_;
  float charge_pct_;
  EntityHandle source_;
  // These two fields are only used if the projectile damages a single target.
  EntityHandle victim_;
  bool is_headshot_ = false;
  /// For area damage: the rotation of the area around the vertical axis, in degrees.
  float origin_rotation_ = 0;
};

}  // namespace Vantor
