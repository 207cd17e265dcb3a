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

/// What a projectile does when its hit is due: to the one victim that was chosen when it was fired,
/// wherever that is by then, or to all enemies and pieces in an area around itself.
class ProjectileHitBehaviour {
 public:
  /// Nothing for a shot that only scripts give an effect, and for one at nobody that has no area.
  static std::optional<ProjectileHitBehaviour> SetupHitBehaviour(ProjectileEntity& projectile,
                                                                 const ProjectileShot& shot);
  /// For a new shooter and target, as after a deflection. Both may be null.
  void UpdateHitBehaviour(Entity* source, Entity* target, bool is_headshot);
  /// When the target that the projectile follows has changed; null if it has been lost.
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
  // Of a single hit.
  EntityHandle victim_;
  bool is_headshot_ = false;
  /// Of an area, in degrees about the vertical.
  float origin_rotation_ = 0;
};

}  // namespace Vantor
