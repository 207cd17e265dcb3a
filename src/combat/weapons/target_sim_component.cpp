/*
 * Keeps track of what an entity aims at: its target, the point hit on it, and the direction of the
 * aim. In the arena, the system first records the positions of all targetable entities, then casts
 * a ray for each entity that looks for a target and stores the result in its component. A change
 * of target raises the version and is announced by an event, whose observers may alter the world
 * before the setter continues.
 */
#include "combat/weapons/target_sim_component.h"

#include "combat/limbs/character_limb_sim_component.h"
#include "combat/perception/targeting_utils.h"
#include "combat/weapons/targetable_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/characters/character_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/presence.h"
#include "entities/state_hash.h"
#include "game/event_observers.h"
#include "game/payloads/combat_payloads.h"

namespace Vantor {

void TargetSimComponent::SetTarget(Entity* target) {
  if (target && !TargetingUtils::IsTargetValid(*target)) target = nullptr;
  // Compares ids, so that clearing a destroyed target also counts as a change.
  if (EntityHandle(target).GetInstanceId() == state_.Target.GetInstanceId()) return;
  state_.Version++;
  TakeTarget(target);
  SetHitOffset({});
  SendSimEvent(EventId::TargetChanged, TargetEventInfo(GetAttachedEntity(), target));
}

void TargetSimComponent::SetTarget(Entity* target, const Vector3& hit_location,
                                   const Ref<Collider>& hit_collider) {
  // Observers of `TargetChanged` may remove this component or destroy its entity. Nothing may be
  // written to the state after that, hence the check below.
  const Presence presence(*this);
  const auto* location = target ? target->Get<LocationSimComponent>() : nullptr;
  // Calculated before the target is set, because an observer may destroy the target. A hit at (0,
  // 1.5, 10) on a target at (0, 0, 10) gives (0, 1.5, 0).
  const Vector3 offset = location ? hit_location - location->GetPosition() : Vector3();
  SetTarget(target);
  if (!presence) return;
  SetHitOffset(offset);
  state_.HitCollider = hit_collider;
}

// Copies silently: neither the version nor the event reflects this change.
void TargetSimComponent::SyncWith(const TargetSimComponent& other) {
  TakeTarget(other.GetTarget());
  SetHitOffset(other.GetHitOffset());
}

void TargetSimComponent::TakeTarget(Entity* target) {
  state_.Target = target;
  // The latest target survives when the target is cleared or isn't a character.
  if (target && target->Has<CharacterComponent>()) state_.LatestTarget = target;
}

bool TargetSimComponent::IsCurrentTargetValid() const {
  return GetTarget() && TargetingUtils::IsTargetValid(*GetTarget());
}

void TargetSimComponent::SetHitOffset(const Vector3& offset) {
  state_.HitOffset = offset;
  // Without a target, the reset to zero must not overwrite the latest offset.
  if (state_.Target) state_.LatestHitOffset = offset;
}

bool TargetSimComponent::IsAimingAtHeadOf(const Entity& target) const {
  const auto* limbs = target.Get<CharacterLimbSimComponent>();
  return limbs && limbs->GetHead() && limbs->GetHead()->IsSameCollider(state_.HitCollider);
}

// Players aim from their eyes, others from their weapon. Without the needed components, the
// entity's position is used.
Vector3 TargetSimComponent::GetAimOrigin() const {
  const Entity& entity = *GetAttachedEntity();
  const auto* location = entity.Get<LocationSimComponent>();
  const Vector3 position = location ? location->GetPosition() : Vector3();
  const auto* look = entity.Get<LookSimComponent>();
  if (look && entity.Is(&CharacterComponent::IsPlayer)) return position + look->GetEyeOffset();
  const auto* weapon = entity.Get<WeaponSimComponent>();
  return weapon ? position + weapon->GetWeaponOffset() : position;
}

void TargetSimComponent::SetAimDirection(const Vector3& direction) {
  state_.AimDirection = direction;
  // The closest enemy depends on the direction, so the cached one is no longer valid.
  state_.EnemyClosestToAim.reset();
}

Entity* TargetSimComponent::GetEnemyClosestToAim() const {
  // An empty handle inside the optional means that the search found nobody. This is cached as well
  // and doesn't repeat the search.
  if (!state_.EnemyClosestToAim) {
    state_.EnemyClosestToAim = TargetingUtils::GetEnemyClosestToAim(*GetAttachedEntity());
  }
  return state_.EnemyClosestToAim->Get();
}

void TargetSimComponent::AddState(StateHash& hash) const {
  // The cached closest enemy isn't part of the hash, because it is only computed on demand.
  hash.Add(state_.Version, state_.TargetRange, state_.Target, state_.LatestTarget, state_.HitOffset,
           state_.LatestHitOffset, state_.AimDirection,
           GetTarget() && IsAimingAtHeadOf(*GetTarget()));
}

void ArenaTargetingSimSystem::OnEntityAdded(Entity& entity) {
  // Lag compensation lets remote players hit a hero at recent positions. Positions from before the
  // hero's return into play must not count.
  if (auto* targetable = entity.Get<TargetableSimComponent>()) targetable->ForgetPlaces();
}

void ArenaTargetingSimSystem::OnSystemIterBegin() {
  // Records all positions before any entity aims, so that the order of the entities doesn't matter.
  PeekEntities([](Entity& entity) {
    auto* targetable = entity.Get<TargetableSimComponent>();
    const auto* location = entity.Get<LocationSimComponent>();
    if (targetable && location) targetable->NotePlace(location->GetPosition());
  });
}

// The entity must have both a target and a look component. The direction is stored before the
// searches, which both use it.
void ArenaTargetingSimSystem::FindTarget(Entity& entity) {
  auto& target = *entity.Get<TargetSimComponent>();
  const auto& look = *entity.Get<LookSimComponent>();
  const Vector3 origin = target.GetAimOrigin();
  target.SetAimDirection(Normalized(look.GetPointOfInterest() - origin));
  auto found = TargetingUtils::RaycastForTarget(entity, origin, target.GetAimDirection());
  if (look.IsPeers()) {
    // `FindSeenTarget` doesn't update the colliders; the ray above has just done that.
    const auto seen = TargetingUtils::FindSeenTarget(entity, origin, target.GetAimDirection());
    if (seen) found = seen;
  }
  // An empty result is passed on as well, so that the old target is cleared when nothing is hit.
  if (!found) found.emplace();
  target.SetTarget(found->Entity, found->Hit.Point, found->Hit.Collider);
}

}  // namespace Vantor
