/*
 * Runs a projectile in the simulation from launch to removal. Each update follows the target,
 * checks for shields, moves, checks again, and triggers the hit once the course's lifetime has
 * passed. A freezing shield halts this sequence, while a deflecting one starts a new flight with
 * the shield's owner as the source. Callbacks and events may remove the projectile and thereby
 * reset the state, so a `Presence` is tested before the state is used again.
 */
#include "combat/projectiles/projectile_sim_component.h"

#include <algorithm>

#include "combat/health/health_sim_component.h"
#include "combat/perception/targeting_utils.h"
#include "combat/projectiles/projectile_manager.h"
#include "combat/projectiles/projectile_protection.h"
#include "combat/weapons/target_sim_component.h"
#include "core/utils/math_utils.h"
#include "entities/characters/group_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/presence.h"
#include "entities/state_hash.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "game/payloads/combat_payloads.h"
#include "match/battle_context.h"

namespace Vantor {

/// Sends an event to the projectile's view. Does nothing in the server's simulation, because its
/// projectiles aren't shown.
static void SendToProjectileView(EventId id, Object& payload) {
  if (Service::GetSim().IsClient()) SendClientEvent(id, payload);
}

// `state_.Projectile` must be set before `UpdateData`, which reads the projectile's info through
// it.
void ProjectileSimComponent::Initialize(ProjectileEntity& projectile, const ProjectileShot& shot) {
  const ProjectileInfo& info = projectile.GetInfo();
  state_.Projectile = &projectile;
  state_.Movement = ProjectileMovement(info, false);
  state_.HitBehaviour = ProjectileHitBehaviour::SetupHitBehaviour(projectile, shot);
  state_.OnHit = shot.OnHit;
  state_.OnReachDestination = shot.OnReachDestination;

  const Vector3 end = shot.EndPosition + shot.HitOffset;
  const Vector3 start = ProjectileCourse::ShortenStart(info, shot.StartPosition, end);
  UpdateData(shot.Source, start, shot.HitOffset, end, shot.Target);
  GetAttachedEntity()->Get<LocationSimComponent>()->MoveTo(start);
}

// Used for the launch and for deflections. It leaves `state_.Movement` alone, so the caller has to
// provide a fresh one for the new flight.
void ProjectileSimComponent::UpdateData(Entity* source, const Vector3& start,
                                        const Vector3& hit_offset, const Vector3& end,
                                        Entity* target) {
  const ProjectileInfo& info = state_.Projectile->GetInfo();
  state_.Course.Begin(info, start, end);
  state_.Source = source;
  // Without a target to follow, `Move` leaves the end position as it is and the projectile flies
  // to a fixed point.
  state_.Target = info.Follows(target) ? target : nullptr;
  state_.HitOffset = hit_offset;
  // Clears the arrival of the previous flight, because a projectile can be deflected while it
  // waits for its lifetime to pass.
  state_.IsHitTriggered = state_.IsMovementDone = false;
}

void ProjectileSimComponent::Update(float dt) {
  if (state_.IsDone) {
    state_.PostHitTime += dt;
    if (state_.PostHitTime > POST_HIT_TIME) {
      // The removal resets `state_`, so nothing may use it afterwards.
      GameService::Get().ProjectileManager->RemoveProjectile(*state_.Projectile);
    }
    return;
  }

  Follow(TargetingUtils::GetActiveCharacterFromTargetTagTeam(GetTarget()));
  // A frozen projectile returns here, so neither its movement nor its age advances.
  if (!CheckForProjectileProtection()) return;
  ProjectileCourse& course = state_.Course;
  if (!state_.IsMovementDone) {
    Move(dt);
    // The move may have ended inside a shield, which must act before the hit is triggered.
    if (!CheckForProjectileProtection()) return;
  } else if (course.Age < course.LifeTime) {
    course.Age += dt;
  }
  // The damage waits for the lifetime even if the projectile arrives earlier. With a movement of
  // 0.5 seconds and a lifetime of 0.8, the projectile rests at its end for 0.3 seconds and then
  // hits.
  if (course.Age < course.LifeTime) return;

  const Presence presence(*this);
  if (state_.IsHitTriggered) Hit();
  // A boomerang hits halfway through its flight, so it can get here with the movement unfinished
  // and continue in the next update.
  if (!presence || !state_.IsMovementDone) return;
  state_.IsDone = true;
  // The callback is taken out of the state first, so that it runs once and survives a removal of
  // the projectile during its own call.
  if (const auto on_reach = std::exchange(state_.OnReachDestination, {})) on_reach();
}

// Keeps the hit behaviour's target in line with the one being followed.
void ProjectileSimComponent::Follow(Entity* target) {
  if (target == GetTarget()) return;
  state_.Target = target;
  if (state_.HitBehaviour) state_.HitBehaviour->ChangeTarget(target);
}

void ProjectileSimComponent::Move(float dt) {
  ProjectileCourse& course = state_.Course;
  const auto* health = state_.Target.Find<HealthSimComponent>();
  // A target without health counts as valid. For a dead one the end position stays where it was,
  // and a straight flight keeps its direction.
  const bool is_target_valid = !health || !health->IsDead();
  if (const auto* target = state_.Target.Find<LocationSimComponent>(); target && is_target_valid) {
    course.EndPosition = target->GetPosition() + state_.HitOffset;
  }

  auto& location = *GetAttachedEntity()->Get<LocationSimComponent>();
  const ProjectileMovement::Step step = state_.Movement.UpdatePosition(
      location.GetGroundPosition(), course, {course.EndPosition, is_target_valid}, dt);
  const Vector3 start = location.GetGroundPosition();
  location.MoveTo(step.Position);
  course.Age += dt;
  state_.IsHitTriggered = step.HasHit;
  state_.IsMovementDone = step.IsOver;
  // Has to come after the two flags are set, because it clears them when a shield was crossed.
  StopAtProtection(start);
}

void ProjectileSimComponent::StopAtProtection(const Vector3& start) {
  // Fast projectiles may miss a protection (shield) that is thinner than this.
  constexpr float kThinWall = 1;
  // No map is larger. Content of other hosts may have faster projectiles, and counting up to their
  // distance could take forever.
  constexpr float kLongestWay = 1000;
  if (GameService::GetSim().ProjectileProtectionController->GetCount() == 0) return;
  auto& location = *GetAttachedEntity()->Get<LocationSimComponent>();
  const Vector3 way = location.GetGroundPosition() - start;
  const float length = Length(way);
  // Tests points one unit apart. For a way of 3.5 these are 1, 2 and 3; the end point is left to
  // the check that follows in `Update`. A length of 0 skips the loop, so there is no division by
  // zero.
  for (float done = kThinWall; done < std::min(length, kLongestWay); done += kThinWall) {
    const Vector3 position = start + way * (done / length);
    if (!FindProtection(position)) continue;
    location.MoveTo(position);
    // The projectile hasn't arrived after all. `Update` then finds it inside the shield and
    // freezes or deflects it.
    state_.IsHitTriggered = state_.IsMovementDone = false;
    return;
  }
}

const ProjectileProtectionVolume* ProjectileSimComponent::FindProtection(
    const Vector3& position) const {
  return GameService::GetSim().ProjectileProtectionController->GetProtectionFromPosition(
      position, GetAttachedEntity()->Get<GroupComponent>(), state_.Projectile->GetInfo().Tags);
}

void ProjectileSimComponent::Hit() {
  const Presence presence(*this);
  // Read before the callbacks run, because the entity may be gone after them.
  const Vector3 position = GetAttachedEntity()->Get<LocationSimComponent>()->GetPosition();
  // Emptying the member first ensures that the damage is dealt once, even if a later step of the
  // flight triggers another hit.
  if (const auto hit = std::exchange(state_.HitBehaviour, std::nullopt)) hit->OnHit();
  if (!presence) return;
  if (const auto on_hit = std::exchange(state_.OnHit, {})) on_hit(position);
  if (presence) SpawnObject(position);
  if (presence) SendSimEvent(EventId::ProjectileHit, *state_.Projectile);
}

void ProjectileSimComponent::SpawnObject(const Vector3& position) const {
  ObjectLeftBehindEventInfo object;
  object.Uid = state_.Projectile->GetInfo().HitSpawnId;
  if (object.Uid.empty()) return;
  object.Position = position;
  object.Yaw = MathUtils::CalculateAngleFacingUsingDirection(state_.Course.Direction);
  object.Source = BattleContext::FindEntity(state_.Source.GetInstanceId());
  SendSimEvent(EventId::ObjectLeftBehind, object);
}

bool ProjectileSimComponent::CheckForProjectileProtection() {
  Entity& entity = *GetAttachedEntity();
  const ProjectileProtectionVolume* protection =
      FindProtection(entity.Get<LocationSimComponent>()->GetPosition());
  // A frozen projectile outside of shields must go on, so that it thaws and its view is told.
  if (!protection && !state_.IsFrozen) return true;

  const Presence presence(*this);
  const bool is_frozen =
      protection && protection->ProtectionType == ProjectileProtectionType::Freeze;
  const bool was_frozen = std::exchange(state_.IsFrozen, is_frozen);
  if (is_frozen) {
    // The projectile loses its target for good. After thawing it flies on to the last end
    // position.
    Follow(nullptr);
  } else if (protection) {
    ProcessDeflection(*protection);
  }
  // The view is told just when the state changes, not in each step that the projectile spends
  // frozen.
  if (presence && is_frozen != was_frozen) {
    SendToProjectileView(is_frozen ? EventId::ProjectileFrozen : EventId::ProjectileUnFrozen,
                         entity);
  }
  return presence && !is_frozen;
}

void ProjectileSimComponent::ProcessDeflection(const ProjectileProtectionVolume& protection) {
  Entity& entity = *GetAttachedEntity();
  // Not null, because `GetProtectionFromPosition` skips protections whose owner is gone.
  Entity& owner = *protection.OwnerEntity.Get();
  // The search also accepts a shield if one side has no group, so the hostility is checked here
  // again.
  if (!GroupComponent::IsEnemy(entity, owner)) return;

  const ProjectileInfo& info = state_.Projectile->GetInfo();
  const Vector3 start = entity.Get<LocationSimComponent>()->GetPosition();
  const auto* aim = owner.Get<TargetSimComponent>();
  // Read before `UpdateData` makes the shield's owner the new source.
  const EntityHandle wanted = !protection.UseTargeting ? state_.Source
                              : aim                    ? aim->GetTarget()
                                                       : nullptr;
  const auto* location = wanted.Find<LocationSimComponent>();
  Entity* target = location ? wanted.Get() : nullptr;

  // Unless another end is chosen below, the deflected projectile flies back to its start.
  Vector3 end = state_.Course.StartPosition;
  Vector3 offset;
  if (!protection.UseTargeting) {
    // Makes the target's position plus the offset equal to `end`. If the old start is 1.5 above
    // the shooter's position, the offset is 1.5 upward, and `Move` keeps adding it while the
    // shooter walks.
    if (target) offset = end - location->GetPosition();
  } else if (target && aim) {
    offset = aim->GetHitOffset();
    end = location->GetPosition() + offset;
  } else if (const auto* look = owner.Get<LookSimComponent>()) {
    // The point of interest gives only the direction. If it is 5 away and `NoHitDistance` is 20,
    // the end lies 20 away.
    end = start + Normalized(look->GetPointOfInterest() - start) * info.NoHitDistance;
    if (info.IsToGround) end.Y = 0;
  }
  UpdateData(&owner, start, offset, end, target);
  // The old movement holds the elapsed time and, for an arc, the first course, so it would
  // continue the old path.
  state_.Movement = ProjectileMovement(info, false);
  if (state_.HitBehaviour) {
    state_.HitBehaviour->UpdateHitBehaviour(
        &owner, target, protection.UseTargeting && target && aim && aim->IsAimingAtHeadOf(*target));
  }
  // The projectile now belongs to the owner's side. Otherwise the same shield would deflect it
  // again in the next check.
  entity.Get<GroupComponent>()->CopyFrom(*owner.Get<GroupComponent>());

  // The offset is subtracted because the receiver adds it to the end position again.
  ProjectileProtectionEventCookie cookie(entity, protection, target, end - offset, offset);
  SendToProjectileView(EventId::ProjectileDeflected, cookie);
}

// The two callbacks are left out, since a `std::function` has no content that could be hashed.
void ProjectileSimComponent::AddState(StateHash& hash) const {
  hash.Add(state_.Projectile->GetInfo().ProjectileId, state_.Course, state_.Movement,
           state_.HitBehaviour, state_.Source, state_.Target, state_.HitOffset, state_.IsFrozen,
           state_.IsHitTriggered, state_.IsMovementDone, state_.IsDone, state_.PostHitTime);
}

void ProjectileSimSystem::OnSystemSimTime(uint32_t dt, Entity& entity) {
  if (auto* projectile = entity.Get<ProjectileSimComponent>()) {
    // The system counts in milliseconds, so a step of 50 becomes 0.05 seconds. The component may
    // be detached after this call.
    projectile->Update(static_cast<float>(dt) * GameUtils::MS_TO_S);
  }
}

}  // namespace Vantor
