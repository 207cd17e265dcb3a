/*
 * Strikes back at enemies that land from a melee attack. The landing event leads through
 * MeleeUtils to Defend, which stores the directions and enters FaceAttacker. Update then lets the
 * character turn, strikes, waits for the strike's end to be reported, and lets it turn back before
 * EndDefense starts the cooldown.
 */
#include "combat/melee/melee_defense_sim_component.h"

#include "combat/health/health_sim_component.h"
#include "combat/melee/melee_constants.h"
#include "combat/melee/melee_utils.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/characters/group_component.h"
#include "entities/movement/location.h"
#include "entities/movement/rotation_components.h"

namespace Vantor {

void MeleeDefenseSimComponent::Initialize(std::string_view weapon_uid) {
  if (weapon_uid.empty()) return;
  weapon_ = MeleeWeapon(weapon_uid);
  range_ = MeleeConstants::Read().AttackRange;
  EntityTagUtils::AddTag(*GetAttachedEntity(), EntityTagUtils::MELEE_DEFENDER_TAG);
}

bool MeleeDefenseSimComponent::Defend(Entity& attacker) {
  Entity& self = *GetAttachedEntity();
  if (!IsEnabled() || IsInMeleeDefense() || IsInCooldown() ||
      !GroupComponent::IsEnemy(attacker, self) || !HealthSimComponent::CanFight(attacker)) {
    return false;
  }
  // Stored before the distance check, so it also changes when the enemy is too far away and no
  // defense starts.
  defense_.AttackerEntity = &attacker;
  const Vector3 to_attacker = attacker.Get<LocationSimComponent>()->GetGroundPosition() -
                              self.Get<LocationSimComponent>()->GetGroundPosition();
  if (Length(to_attacker) > range_) return false;

  defense_.OriginalFacingDir = self.Get<RotationSimComponent>()->GetCurrentFacingDir();
  // This vector isn't normalized; its length is the distance to the attacker.
  defense_.AttackerFacingDir = to_attacker;
  version_++;
  // As the state changes first, code called by SetBusy or the event already sees a running
  // defense.
  ChangeState(MeleeDefenseState::FaceAttacker);
  const Presence presence(*this);
  MeleeWeapon::SetBusy(&self, true);
  if (presence) SendEvent(EventId::MeleeDefenseStarted);
  return true;
}

void MeleeDefenseSimComponent::Update(float dt) {
  weapon_.Cool(dt);
  if (!IsInMeleeDefense()) return;
  defense_.StateTimer += dt;
  // Waits for one step after setting the flag, so that the rotation system can react to it.
  if (defense_.CurrentState == MeleeDefenseState::FaceAttacker &&
      std::exchange(defense_.IsFacingAttacker, true)) {
    // The first step after Defend only sets the flag. The second step finds it set, gets here and
    // strikes at once.
    ChangeState(MeleeDefenseState::Attacking);
  }
  if (defense_.CurrentState == MeleeDefenseState::Attacking) {
    // The callback finds the component through the entity, because either may be gone when the
    // strike ends.
    weapon_.Strike(*GetAttachedEntity(), [](uint32_t id, Entity* entity) {
      auto* defense = entity ? entity->Get<MeleeDefenseSimComponent>() : nullptr;
      if (defense) defense->OnMeleeDefenseDone(id);
    });
  } else if (defense_.CurrentState == MeleeDefenseState::TurnBack &&
             !std::exchange(defense_.IsFacingAttacker, false)) {
    // The flag is still true when TurnBack begins. The first step clears it, which starts the
    // turn, and the second step ends the defense.
    EndDefense();
  }
}

void MeleeDefenseSimComponent::ChangeState(MeleeDefenseState state) {
  defense_.CurrentState = state;
  // Drops any excess time, which does no harm because no state here ends by time.
  defense_.StateTimer = 0;
}

void MeleeDefenseSimComponent::OnMeleeDefenseDone(uint32_t timeline_id) {
  if (weapon_.TakeEnd(timeline_id)) ChangeState(MeleeDefenseState::TurnBack);
}

void MeleeDefenseSimComponent::EndDefense() {
  ChangeState(MeleeDefenseState::Ready);
  // TurnBack has already cleared the flag, but a death can end the defense while it is still set.
  defense_.IsFacingAttacker = false;
  // An interrupted defense starts the cooldown as well.
  weapon_.StartCooldown();
  const EntityHandle self = GetAttachedEntity();
  weapon_.CancelStrike();
  MeleeUtils::OnMeleeDefenseOver(self);
}

void MeleeDefenseSimComponent::AddState(StateHash& hash) const {
  EnableDisableComponent::AddState(hash);
  hash.Add(defense_.CurrentState, defense_.StateTimer, defense_.AttackerEntity,
           defense_.OriginalFacingDir, defense_.AttackerFacingDir, defense_.IsFacingAttacker,
           version_, weapon_);
}

void MeleeDefenseSimComponent::OnAttached(Entity&) {
  events_.OnSim(EventId::MeleeAttackerLanded, [this](Entity& attacker) {
    Entity& self = *GetAttachedEntity();
    // This character's own ability to fight is checked here, whereas Defend checks the attacker's.
    if (HealthSimComponent::CanFight(self)) MeleeUtils::StartMeleeDefense(self, attacker);
  });
  events_.OnSim(EventId::CharacterDeathTriggered, [this] {
    // Without this condition, each death would start a cooldown even for characters that aren't
    // defending themselves.
    if (IsInMeleeDefense()) EndDefense();
  });
}

void MeleeDefenseSimComponent::OnDetached(Entity& entity) {
  // The handlers use this object, so they are removed before anything else is torn down.
  events_.Clear();
  weapon_.CancelStrike();
  EnableDisableComponent::OnDetached(entity);
  defense_ = {};
  version_ = 0;
  weapon_ = {};
  range_ = 0;
}

}  // namespace Vantor
