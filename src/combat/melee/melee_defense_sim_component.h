#pragma once

#include <string_view>

#include "combat/melee/melee_weapon.h"
#include "entities/enable_disable_component.h"
#include "game/event_observers.h"

namespace Vantor {

PELLIX_ENUM(MeleeDefenseState, Ready, FaceAttacker, Attacking, TurnBack);

/// The state of a defense.
struct MeleeDefense {
  MeleeDefenseState CurrentState = MeleeDefenseState::Ready;
  /// Seconds in that state.
  float StateTimer = 0;
  /// The last enemy that has landed while this could strike back, near or not.
  EntityHandle AttackerEntity;
  Vector3 OriginalFacingDir;
  Vector3 AttackerFacingDir;
  /// Tells the rotation which of the two to turn to.
  bool IsFacingAttacker = false;
};

/// Automatically strikes back at an enemy that lands nearby: turns toward him, strikes once, and
/// turns back. Meanwhile the defender can do nothing else. Any character's death interrupts it.
class MeleeDefenseSimComponent final
    : public EnableDisableComponent<MeleeDefenseSimComponent,
                                    EventId::MeleeDefenseDisabledOrEnabled> {
 public:
  /// `weapon_uid`: a row of the sheet `MeleeWeapons`. Nothing happens without one.
  void Initialize(std::string_view weapon_uid);

  /// For `MeleeUtils`.
  bool Defend(Entity& attacker);
  /// One step, in seconds.
  void Update(float dt);

  const MeleeDefense& GetDefense() const { return defense_; }
  bool IsInMeleeDefense() const { return defense_.CurrentState != MeleeDefenseState::Ready; }
  /// Whether the blow itself is under way.
  bool IsAttacking() const { return weapon_.IsStriking(); }
  bool IsInCooldown() const { return weapon_.IsInCooldown(); }
  const MeleeWeapon& GetWeapon() const { return weapon_; }
  /// Counts the defenses.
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
