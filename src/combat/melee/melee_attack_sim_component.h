#pragma once

#include <string_view>

#include "combat/melee/melee_constants.h"
#include "combat/melee/melee_weapon.h"
#include "entities/enable_disable_component.h"

namespace Vantor {

PELLIX_ENUM(MeleeState, Ready, PrepJump, LeapToAttack, Attacking, PrepReturn, Returning,
            LandedBack);

/// The progress of a melee attack.
struct MeleeAttack {
  MeleeState CurrentState = MeleeState::Ready;
  /// Seconds since `CurrentState` has begun; always 0 in `Ready`.
  float StateTimer = 0;
  Vector3 OriginPos;
  Vector3 DestinationPos;
  /// Whether the nearest entity, normally the target, was on the attacker's left at the landing.
  bool TargetOnLeft = false;
};

/// A melee attack: the character jumps to its target, strikes once and jumps back. Meanwhile all
/// its capabilities except for melee are disabled. Disabling this component only prevents new
/// attacks. Start attacks through `MeleeUtils`.
class MeleeAttackSimComponent final
    : public EnableDisableComponent<MeleeAttackSimComponent,
                                    EventId::MeleeAttackDisabledOrEnabled> {
 public:
  /// `weapon_uid`: a row of the sheet `MeleeWeapons`. Does nothing if it is empty.
  void Initialize(std::string_view weapon_uid);

  /// Attacks `target`; if it is null, the target at which the character aims. Returns false if no
  /// attack is possible.
  bool Attack(const Entity* target);
  /// Whether the character, if alive, can attack now. The target isn't checked.
  bool IsReadyToAttack() const;
  /// Whether the character can attack `target`; null means the target at which it aims. Ignores the
  /// character's health, the distance and obstacles.
  bool AreAllMeleeConditionsSatisfied(const Entity* target = nullptr) const;
  /// Runs one simulation step. `dt` is in seconds.
  void Update(float dt);

  const MeleeAttack& GetAttack() const { return attack_; }
  bool IsInMeleeAttack() const { return attack_.CurrentState != MeleeState::Ready; }
  /// Whether the strike itself is running, as opposed to the jumps.
  bool IsAttacking() const { return weapon_.IsStriking(); }
  bool IsInCooldown() const { return weapon_.IsInCooldown(); }
  const MeleeWeapon& GetWeapon() const { return weapon_; }
  /// The constants of the jump. The view uses them to animate the same jump.
  const MeleeConstants& GetConstants() const { return constants_; }
  /// The number of attacks so far.
  int GetVersion() const { return version_; }

 private:
  /// After landing, the attacker searches within this distance to determine on which side its
  /// target is.
  static constexpr float SEARCH_TARGET_RANGE = 3;

  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;

  const Entity* GetTarget(const Entity* chosen) const;
  /// Changes to the attack's next state if that is due. Returns whether the new state must also be
  /// updated in this step.
  bool UpdateState();
  /// Changes to the state `next` if the present one has lasted for `time`. Any excess counts as
  /// time already spent in `next`.
  bool WaitFor(float time, MeleeState next);
  bool Leap(const Vector3& from, const Vector3& to, EventId mid_air, MeleeState next);
  void Land();
  void OnMeleeAttackDone(uint32_t timeline_id);
  void End();

  MeleeAttack attack_;
  bool is_falling_ = false;
  int version_ = 0;
  MeleeWeapon weapon_;
  MeleeConstants constants_;
};

}  // namespace Vantor
