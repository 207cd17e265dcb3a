/*
 * Turns a projectile's arrival into damage, either to one stored victim or to the valid targets in
 * an area. `SetupHitBehaviour` decides whether a shot gets such an object at all. Until the hit,
 * `UpdateHitBehaviour` and `ChangeTarget` may replace the shooter and the victim. `OnHit` then
 * takes the single or the area path, and both end in `DamageEntity`. Shooter and victim are kept
 * as handles and looked up again at the hit, because either may be gone by then.
 */
#include "combat/projectiles/projectile_hit.h"

#include "camera_input/camera_layer.h"
#include "combat/buffs/buff_controller.h"
#include "combat/destructibles/damageable_piece_component.h"
#include "combat/entity_rand.h"
#include "combat/health/damage_manager.h"
#include "combat/health/health_sim_component.h"
#include "combat/projectiles/projectile_entity.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "entities/characters/group_component.h"
#include "entities/movement/location.h"
#include "entities/state_hash.h"
#include "entities/zones/world_queries.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "match/battle_context.h"

namespace Vantor {

ProjectileHitBehaviour::ProjectileHitBehaviour(ProjectileEntity& projectile,
                                               const ProjectileShot& shot)
    : projectile_(&projectile), rng_(shot.DamageRng), charge_pct_(shot.ChargePct) {
  UpdateHitBehaviour(shot.Source, shot.Target, shot.IsHeadshot);
}

std::optional<ProjectileHitBehaviour> ProjectileHitBehaviour::SetupHitBehaviour(
    ProjectileEntity& projectile, const ProjectileShot& shot) {
  const ProjectileDamageType type = projectile.GetInfo().DamageType;
  // An area needs no target, but a `Target` shot at a fixed point would have nobody to damage.
  if (type == ProjectileDamageType::Aoe || (type == ProjectileDamageType::Target && shot.Target)) {
    return ProjectileHitBehaviour(projectile, shot);
  }
  return std::nullopt;
}

void ProjectileHitBehaviour::UpdateHitBehaviour(Entity* source, Entity* target, bool is_headshot) {
  const ProjectileInfo& info = projectile_->GetInfo();
  source_ = source;
  if (info.DamageType == ProjectileDamageType::Aoe) {
    // The area keeps the angle that the shooter has now, even if the shooter turns during the
    // flight. The early return leaves `is_headshot_` false, so area damage never gets the headshot
    // bonus.
    origin_rotation_ = ReusableVolume::GetFacingAngle(source);
    return;
  }
  // With the location `Self` the shooter is the victim, but only if the shot has a target. With
  // `Target`, the call of `ChangeTarget` below fills in the victim.
  victim_ = target && info.DamageLocation == ProjectileDamageLocation::Self ? source : nullptr;
  is_headshot_ = is_headshot;
  ChangeTarget(target);
}

void ProjectileHitBehaviour::ChangeTarget(Entity* target) {
  // Losing the target clears the victim in either case, even if it is the shooter. A new target
  // only replaces the victim if the damage is dealt at the target.
  if (!target || projectile_->GetInfo().DamageLocation == ProjectileDamageLocation::Target) {
    victim_ = target;
  }
}

void ProjectileHitBehaviour::OnHit() const {
  projectile_->GetInfo().DamageType == ProjectileDamageType::Aoe ? HitArea() : HitVictim();
}

void ProjectileHitBehaviour::HitVictim() const {
  if (!victim_) return;
  SendSimEvent(EventId::TargetHit,
               TargetEventInfo(BattleContext::FindEntity(source_.GetInstanceId()), victim_.Get()));
  // Tested again, because observers of `TargetHit` may have destroyed the victim.
  if (victim_) DamageEntity(*victim_.Get());
}

void ProjectileHitBehaviour::HitArea() const {
  ProjectilePool& pool = projectile_->GetProjectilePool();
  ICollisionVolume* area = pool.Area.Place(
      pool.Info.AoeVolumeId, projectile_->GetEntity().Get<LocationSimComponent>()->GetPosition(),
      origin_rotation_);
  if (!area) {
    Debug::LogErrorFormat("Couldn't load the aoe volume {0}", pool.Info.AoeVolumeId);
    return;
  }
  // Collects all victims before dealing damage. Scripts that react to the damage may start another
  // volume query, which isn't allowed during this one.
  pool.AreaVictims.clear();
  GameService::Get().VolumesManager->GetAndProcessCollidingEntities(
      *area, CameraLayer::ToMask(CameraLayer::GetSimLayer()),
      [&](Entity& entity) { pool.AreaVictims.emplace_back(&entity); });
  // Each handle is tested just before its use, since the damage to one victim may remove another
  // that is still in the list.
  for (const EntityHandle& victim : pool.AreaVictims) {
    if (victim && IsValidAoeTarget(*victim.Get())) DamageEntity(*victim.Get());
  }
}

bool ProjectileHitBehaviour::IsValidAoeTarget(const Entity& target) const {
  // Destructible pieces belong to no side here, so they are hit even if the shooter is gone.
  // Characters need the shooter for the comparison of sides.
  if (target.Has<DamageablePieceComponent>()) return true;
  const Entity* source = BattleContext::FindEntity(source_.GetInstanceId());
  return source && target.Is(&CharacterComponent::IsActive) &&
         GroupComponent::IsEnemy(*source, target);
}

void ProjectileHitBehaviour::DamageEntity(Entity& target) const {
  if (!target.Is(&HealthSimComponent::IsAlive)) return;
  const ProjectileInfo& info = projectile_->GetInfo();
  const EntityHandle victim(&target);
  DamageCause cause = {.Source = source_.GetInstanceId(),
                       .Type = HealthModifierType::ProjectileDamage,
                       .CriticalModifier = charge_pct_ * info.ChargeModifier,
                       .Tags = info.Tags,
                       .Rng = rng_ ? rng_.get() : &Service::GetSim().GetSimRand(),
                       .Projectile = info.DamageType == ProjectileDamageType::Aoe
                                         ? nullptr
                                         : &projectile_->GetEntity()};

  if (target.Has<CharacterComponent>()) {
    cause.IsHeadshot = is_headshot_;
    // The bonuses add up. With a charge of 0.5, a `ChargeModifier` of 0.5 and a `HeadshotModifier`
    // of 0.5, the result is 0.25 + 0.5 = 0.75.
    if (is_headshot_) cause.CriticalModifier += info.HeadshotModifier;
    GameService::Get().DamageManager->DamageCharacterUsingRating(
        info.ComputeStandardDamageRating(cause.Source, victim.GetInstanceId(), charge_pct_), target,
        cause);
    for (const std::string_view buff : info.BuffIds) {
      // The damage or the previous buff may have destroyed the target. The reference `target`
      // can't show this, but the handle can.
      if (!victim.Find<CharacterComponent>()) return;
      GameService::GetSim().BuffController->ApplyBuffStack(cause.Source, target, buff);
    }
  } else if (target.Has<DamageablePieceComponent>()) {
    // Pieces get a rolled amount instead of a rating, and neither a headshot bonus nor buffs.
    DamageManager::DamageEntity(
        info.RollEnvironmentalDamage(*cause.Rng, cause.Source, victim.GetInstanceId(), charge_pct_),
        target, cause);
  }
}

void ProjectileHitBehaviour::AddState(StateHash& hash) const {
  hash.Add(charge_pct_, source_, victim_, is_headshot_, origin_rotation_);
  AddRandState(hash, rng_.get());
}

}  // namespace Vantor
