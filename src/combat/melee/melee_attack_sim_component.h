#pragma once

#include <string_view>

#include "combat/melee/melee_constants.h"
#include "combat/melee/melee_weapon.h"
#include "entities/enable_disable_component.h"

namespace Vantor {

PELLIX_ENUM(MeleeState, Ready, PrepJump, LeapToAttack, Attacking, PrepReturn, Returning,
            LandedBack);

/// The state of an attack.
struct MeleeAttack {
  MeleeState CurrentState = MeleeState::Ready;
  /// Seconds in that state.
  float StateTimer = 0;
  Vector3 OriginPos;
  Vector3 DestinationPos;
  /// The nearest character at the landing was to the left.
  bool TargetOnLeft = false;
};

/// A leap at somebody, one blow, and the leap back. Meanwhile the attacker can do nothing else.
/// Disabling only refuses new attacks. They start through `MeleeUtils`.
class MeleeAttackSimComponent final
    : public EnableDisableComponent<MeleeAttackSimComponent,
                                    EventId::MeleeAttackDisabledOrEnabled> {
 public:
  /// `weapon_uid`: a row of the sheet `MeleeWeapons`. Nothing happens without one.
  void Initialize(std::string_view weapon_uid);

  /// Null: the target that the attacker aims at. The reason for a refusal is sent to the client's
  /// observers.
  bool Attack(const Entity* target);
  /// All conditions except for the distance and obstacles.
  bool AreAllMeleeConditionsSatisfied(const Entity* target = nullptr) const;
  /// One step, in seconds; it may go through several states.
  void Update(float dt);

  const MeleeAttack& GetAttack() const { return attack_; }
  bool IsInMeleeAttack() const { return attack_.CurrentState != MeleeState::Ready; }
  /// Whether the blow itself is under way.
  bool IsAttacking() const { return weapon_.IsStriking(); }
  bool IsInCooldown() const { return weapon_.IsInCooldown(); }
  const MeleeWeapon& GetWeapon() const { return weapon_; }
  /// For the view, which animates the same leap.
  const MeleeConstants& GetConstants() const { return constants_; }
  /// Counts the attacks.
  int GetVersion() const { return version_; }

 private:
  /// Around the landing, in which the side is decided.
  static constexpr float SEARCH_TARGET_RANGE = 3;

  void AddState(StateHash& hash) const override;
  void OnDetached(Entity& entity) override;

  const Entity* GetTarget(const Entity* chosen) const;
  /// Returns whether the state has changed.
  bool UpdateState();
  /// Goes on to `next` if the state has lasted so long, and takes the rest of the time along.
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
