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

/// A projectile's effect when its hit is due: on the victim that was chosen when it was fired,
/// wherever that is by then, or on all enemies and pieces in an area around itself.
class ProjectileHitBehaviour {
 public:
  /// None for a shot whose effect is up to scripts, and for one without target and area.
  static std::optional<ProjectileHitBehaviour> SetupHitBehaviour(ProjectileEntity& projectile,
                                                                 const ProjectileShot& shot);
  /// For a new shooter and target, as after a deflection. Both may be null.
  void UpdateHitBehaviour(Entity* source, Entity* target, bool is_headshot);
  /// To be called when the projectile follows another target; null if it has lost it.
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
