#pragma once

#include <string_view>

#include "combat/melee/melee_weapon.h"
#include "entities/enable_disable_component.h"
#include "game/event_observers.h"

namespace Vantor {

PELLIX_ENUM(MeleeDefenseState, Ready, FaceAttacker, Attacking, TurnBack);

/// The progress of a melee defense.
struct MeleeDefense {
  MeleeDefenseState CurrentState = MeleeDefenseState::Ready;
  /// Seconds since `CurrentState` has begun; always 0 in `Ready`.
  float StateTimer = 0;
  /// The last enemy that landed in a melee attack, at any distance, while this character was ready
  /// to defend itself.
  EntityHandle AttackerEntity;
  Vector3 OriginalFacingDir;
  Vector3 AttackerFacingDir;
  /// True turns the character toward `AttackerFacingDir` before the strike. False turns it back to
  /// `OriginalFacingDir` after the strike.
  bool IsFacingAttacker = false;
};

/// The automatic defense against an enemy that lands nearby in a melee attack. The character turns
/// toward the enemy, strikes once and turns back. Meanwhile all its capabilities except for melee
/// are disabled. The defense also ends when any character in the battle dies, even an uninvolved
/// one.
class MeleeDefenseSimComponent final
    : public EnableDisableComponent<MeleeDefenseSimComponent,
                                    EventId::MeleeDefenseDisabledOrEnabled> {
 public:
  /// `weapon_uid`: a row of the sheet `MeleeWeapons`. Does nothing if it is empty.
  void Initialize(std::string_view weapon_uid);

  /// Starts the defense. Returns false if that isn't possible. Only `MeleeUtils` calls this.
  bool Defend(Entity& attacker);
  /// Runs one simulation step. `dt` is in seconds.
  void Update(float dt);

  const MeleeDefense& GetDefense() const { return defense_; }
  bool IsInMeleeDefense() const { return defense_.CurrentState != MeleeDefenseState::Ready; }
  /// Whether the strike itself is running, as opposed to the turns.
  bool IsAttacking() const { return weapon_.IsStriking(); }
  bool IsInCooldown() const { return weapon_.IsInCooldown(); }
  const MeleeWeapon& GetWeapon() const { return weapon_; }
  /// The number of defenses so far.
  int GetVersion() const { return version_; }

 private:
  void AddState(StateHash& hash) const override;
  void OnAttached(Entity& entity) override;
  void OnDetached(Entity& entity) override;

  void ChangeState(MeleeDefenseState state);
  void OnMeleeDefenseDone(uint32_t timeline_id);
  void EndDefense();

  MeleeDefense defense_;
  int version_ = 0;
  MeleeWeapon weapon_;
  float range_ = 0;
  EventObservers events_;
};

}  // namespace Vantor
