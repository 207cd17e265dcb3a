/*
 * Runs a melee attack as a chain of states that Update advances. Attack checks the conditions,
 * stores the start and landing positions and enters PrepJump. The jumps and pauses end by time,
 * whereas Attacking lasts until the weapon reports the end of its strike through
 * OnMeleeAttackDone. Both a completed attack and the death of the attacker lead to End. Calls that
 * leave this class can remove the component, so a Presence is checked before members are used
 * again.
 */
#include "combat/melee/melee_attack_sim_component.h"

#include "analytics/analytics.h"
#include "camera_input/camera_layer.h"
#include "combat/health/health_sim_component.h"
#include "combat/melee/melee_landing.h"
#include "combat/melee/melee_utils.h"
#include "combat/weapons/target_sim_component.h"
#include "core/logging/debug.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/rotation_components.h"
#include "entities/zones/collision_volumes.h"
#include "entities/zones/world_queries.h"
#include "game/event_id.h"
#include "game/game_service.h"

namespace Vantor {

// With an empty uid the entity isn't tagged as an attacker, and all constants stay 0.
void MeleeAttackSimComponent::Initialize(std::string_view weapon_uid) {
  if (weapon_uid.empty()) return;
  weapon_ = MeleeWeapon(weapon_uid);
  constants_ = MeleeConstants::Read();
  EntityTagUtils::AddTag(*GetAttachedEntity(), EntityTagUtils::MELEE_ATTACKER_TAG);
}

// All checks come before the first change, so a refused attack leaves the state and the version as
// they were. Health is checked here because IsReadyToAttack ignores it.
bool MeleeAttackSimComponent::Attack(const Entity* target) {
  Entity& self = *GetAttachedEntity();
  // No event is sent here, because the player can already see the reason, for instance that the
  // character is running.
  if (!self.Is(&HealthSimComponent::IsAlive) || !IsReadyToAttack()) return false;
  target = GetTarget(target);
  if (!target) return Refuse(EventId::AbilityWithoutTarget);
  if (!MeleeUtils::IsMeleeable(*target)) return Refuse(EventId::MeleeInvalidTarget);
  const auto* location = self.Get<LocationSimComponent>();
  if (!location) {
    const Exception error(
        "[MeleeAttackSimComponent] AttachedEntity does not have location component!");
    Debug::LogError(error.what());
    Analytics::LogHandledException(error);
    return false;
  }
  const Vector3 origin = location->GetGroundPosition();
  // Measured between ground positions, so height offsets don't count. A target at exactly
  // MaxJumpDistance is still in range.
  if (Length(target->Get<LocationSimComponent>()->GetGroundPosition() - origin) >
      constants_.MaxJumpDistance) {
    return Refuse(EventId::MeleeTargetOutOfRange);
  }
  const std::optional<Vector3> landing = FindMeleeLanding(self, *target, constants_);
  if (!landing) return Refuse(EventId::MeleeFailedDueToObstacle);

  version_++;
  // TargetOnLeft keeps its value from the previous attack until Land determines it anew.
  attack_ = {MeleeState::PrepJump, 0, origin, *landing, attack_.TargetOnLeft};
  // The state is already PrepJump when other code is called, so that code sees a running attack.
  // If SetBusy leads to the removal of this component, the event is skipped, but the attack still
  // counts as started.
  const Presence presence(*this);
  MeleeWeapon::SetBusy(&self, true);
  if (presence) SendEvent(EventId::MeleeAttackStarted);
  return true;
}

// A character without a movement component is never ready.
bool MeleeAttackSimComponent::IsReadyToAttack() const {
  const auto* movement = GetAttachedEntity()->Get<MovementSimComponent>();
  return IsEnabled() && !IsInMeleeAttack() && !IsInCooldown() && movement && !movement->IsMoving();
}

bool MeleeAttackSimComponent::AreAllMeleeConditionsSatisfied(const Entity* target) const {
  if (!IsReadyToAttack()) return false;
  target = GetTarget(target);
  return target && MeleeUtils::IsMeleeable(*target);
}

// An explicit choice wins over the aim. The result is null if there is neither.
const Entity* MeleeAttackSimComponent::GetTarget(const Entity* chosen) const {
  const auto* aim = GetAttachedEntity()->Get<TargetSimComponent>();
  return chosen || !aim ? chosen : aim->GetTarget();
}

void MeleeAttackSimComponent::Update(float dt) {
  // The cooldown must also run between attacks, so this comes before the early return.
  weapon_.Cool(dt);
  if (!IsInMeleeAttack()) return;
  attack_.StateTimer += dt;
  const Presence presence(*this);
  // One long step can pass through several states. With a PrepJumpTime of 0.2 and a step of 0.3,
  // the character leaves PrepJump and also moves through the first 0.1 seconds of its leap. The
  // loop stops if an event has removed the component.
  while (UpdateState() && presence) {
  }
}

bool MeleeAttackSimComponent::UpdateState() {
  const MeleeState state = attack_.CurrentState;
  // An attacker who dies in the air completes the jump first, since ending it there would leave
  // him at his present height offset. The attack then ends in the next state, on the ground.
  const bool is_in_air = state == MeleeState::LeapToAttack || state == MeleeState::Returning;
  if (IsInMeleeAttack() && !is_in_air && !GetAttachedEntity()->Is(&HealthSimComponent::IsAlive)) {
    End();
    return false;
  }
  switch (state) {
    case MeleeState::Ready:
      break;
    case MeleeState::PrepJump:
      return WaitFor(constants_.PrepJumpTime, MeleeState::LeapToAttack);
    case MeleeState::LeapToAttack:
      // False means that the jump goes on or that the component is gone. In both cases nothing
      // more may happen in this step.
      if (!Leap(attack_.OriginPos, attack_.DestinationPos,
                EventId::MeleeAttackerReachedMidAirToTarget, MeleeState::Attacking)) {
        break;
      }
      // Leap has already changed the state to Attacking. Landing comes before the strike, so
      // TargetOnLeft is up to date and defenders have heard of the landing when the strike starts.
      Land();
      return true;
    case MeleeState::Attacking:
      // The callback captures nothing and looks the component up through the entity, so it does no
      // harm if either has disappeared by the time the strike ends.
      weapon_.Strike(*GetAttachedEntity(), [](uint32_t id, Entity* entity) {
        auto* attack = entity ? entity->Get<MeleeAttackSimComponent>() : nullptr;
        if (attack) attack->OnMeleeAttackDone(id);
      });
      break;
    case MeleeState::PrepReturn:
      return WaitFor(constants_.PrepReturnTime, MeleeState::Returning);
    case MeleeState::Returning:
      return Leap(attack_.DestinationPos, attack_.OriginPos,
                  EventId::MeleeAttackerReachedMidAirBack, MeleeState::LandedBack);
    case MeleeState::LandedBack:
      // Only an attack that gets this far starts the cooldown. An attacker who dies on the ground
      // goes straight to End.
      if (attack_.StateTimer < constants_.LandedTime) break;
      weapon_.StartCooldown();
      End();
      break;
  }
  return false;
}

// For example, a timer of 0.55 with a time of 0.5 starts the next state at 0.05, so the length of
// the attack doesn't depend on the step size. A time of 0 passes at once.
bool MeleeAttackSimComponent::WaitFor(float time, MeleeState next) {
  if (attack_.StateTimer < time) return false;
  attack_.CurrentState = next;
  attack_.StateTimer -= time;
  // Without this reset, the jump back wouldn't send its own mid-air event.
  is_falling_ = false;
  return true;
}

bool MeleeAttackSimComponent::Leap(const Vector3& from, const Vector3& to, EventId mid_air,
                                   MeleeState next) {
  const JumpPoint jump = constants_.ProcessJumping(from, to, attack_.StateTimer);
  LocationSimComponent& location = *GetAttachedEntity()->Get<LocationSimComponent>();
  location.MoveTo(jump.GroundPosition);
  location.SetHeightOffset(jump.Height);
  // Sent once per jump, in the first step that reaches the second half. A step that skips to the
  // end of the jump still sends it, because the end counts as falling too.
  if (jump.IsFalling && !std::exchange(is_falling_, true)) {
    const Presence presence(*this);
    SendEvent(mid_air);
    // The component has been removed, so WaitFor must not change its state.
    if (!presence) return false;
  }
  return WaitFor(constants_.JumpTime, next);
}

// Finds the side of the nearest other entity within SEARCH_TARGET_RANGE, and then announces the
// landing. The target itself isn't stored, so a bystander who is closer decides the side.
void MeleeAttackSimComponent::Land() {
  const Entity& self = *GetAttachedEntity();
  const Vector3 position = self.Get<LocationSimComponent>()->GetPosition();
  std::optional<Vector3> nearest;
  CollisionSphere around(position, SEARCH_TARGET_RANGE);
  GameService::Get().VolumesManager->GetAndProcessCollidingEntities(
      around, CameraLayer::ToMask(CameraLayer::GetSimLayer()), [&](const Entity& other) {
        const auto* location = other.Get<LocationSimComponent>();
        if (&other == &self || !location) return;
        const Vector3 offset = location->GetPosition() - position;
        if (!nearest || Length(offset) < Length(*nearest)) nearest = offset;
      });
  const auto* rotation = self.Get<RotationSimComponent>();
  if (nearest && rotation) {
    // The sign of the cross product's Y tells the side: facing (0, 0, 1) with an offset of (-1, 0,
    // 0) gives -1, which is left. An entity straight ahead gives 0 and counts as right. If nobody
    // is near, the old value stays.
    attack_.TargetOnLeft = Cross(rotation->GetCurrentFacingDir(), *nearest).Y < 0;
  }
  SendEvent(EventId::MeleeAttackerLanded);
}

void MeleeAttackSimComponent::OnMeleeAttackDone(uint32_t timeline_id) {
  // Ends that the weapon doesn't accept are ignored, so they can't move the attack on.
  if (!weapon_.TakeEnd(timeline_id)) return;
  attack_.CurrentState = MeleeState::PrepReturn;
  // The strike isn't timed by StateTimer, so there is no excess to carry over as in WaitFor.
  attack_.StateTimer = 0;
}

// The state is Ready before other code is called, so that code no longer sees a running attack.
// The handle is taken first because the component isn't needed after CancelStrike.
void MeleeAttackSimComponent::End() {
  attack_.CurrentState = MeleeState::Ready;
  attack_.StateTimer = 0;
  const EntityHandle self = GetAttachedEntity();
  weapon_.CancelStrike();
  MeleeUtils::OnMeleeAttackOver(self);
}

void MeleeAttackSimComponent::AddState(StateHash& hash) const {
  EnableDisableComponent::AddState(hash);
  hash.Add(attack_.CurrentState, attack_.StateTimer, attack_.OriginPos, attack_.DestinationPos,
           attack_.TargetOnLeft, is_falling_, version_, weapon_);
}

void MeleeAttackSimComponent::OnDetached(Entity& entity) {
  // The strike must be cancelled before weapon_ is overwritten below, since the new weapon
  // wouldn't know of it.
  weapon_.CancelStrike();
  EnableDisableComponent::OnDetached(entity);
  attack_ = {};
  is_falling_ = false;
  version_ = 0;
  weapon_ = {};
  constants_ = {};
}

}  // namespace Vantor
