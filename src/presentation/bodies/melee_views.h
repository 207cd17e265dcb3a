#pragma once

#include "combat/melee/melee_attack_sim_component.h"
#include "combat/melee/melee_defense_sim_component.h"
#include "entities/system.h"

// Each view times a melee fight by itself, so that the movement looks smooth. A view that falls
// behind the simulation catches up; a view that is ahead waits.

namespace Vantor {

/// Makes the model leap.
class MeleeAttackViewComponent final : public CustomComponent<MeleeAttackViewComponent> {
 public:
  void Update(float dt);

  bool IsInMelee() const { return shown_.CurrentState != MeleeState::Ready; }
  MeleeState GetCurrentState() const { return shown_.CurrentState; }
  /// Whether a leap is past its highest point.
  bool IsFalling() const { return is_falling_; }
  const Vector3& GetOriginPos() const { return shown_.OriginPos; }
  const Vector3& GetDestinationPos() const { return shown_.DestinationPos; }

 private:
  void OnDetached(Entity& entity) override;

  void Advance(const MeleeConstants& constants);
  void WaitFor(float time, MeleeState next);
  void Leap(const MeleeConstants& constants, const Vector3& from, const Vector3& to,
            MeleeState next);
  void Place(const Vector3& ground_position, float height) const;

  int version_ = 0;
  MeleeAttack shown_;
  bool is_falling_ = false;
};

class MeleeDefenseViewComponent final : public CustomComponent<MeleeDefenseViewComponent> {
 public:
  void Update();

  bool IsInMeleeDefense() const { return state_ != MeleeDefenseState::Ready; }
  MeleeDefenseState GetCurrentState() const { return state_; }

 private:
  void OnDetached(Entity& entity) override;

  int version_ = 0;
  MeleeDefenseState state_ = MeleeDefenseState::Ready;
  bool is_facing_attacker_ = false;
};

class MeleeViewSystem final : public ViewSystem {
 public:
  MeleeViewSystem() : ViewSystem(SystemId::MeleeView) {}

 private:
  void OnSystemViewFrameTime(float dt, Entity& entity) override;
};

}  // namespace Vantor
