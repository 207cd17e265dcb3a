#include "combat/projectiles/projectile_actions.h"

#include "combat/health/health_sim_component.h"
#include "combat/projectiles/projectile_manager.h"
#include "combat/projectiles/projectile_protection.h"
#include "combat/timelines/timeline_parameters.h"
#include "combat/weapons/target_sim_component.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "entities/characters/group_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/zones/world_queries.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "match/running_battle.h"

namespace Vantor {
namespace {

Vector3 ReadStartOffset(const Row& action) {
  return {action.GetFloat(ActionFireColumnId::OffsetX),
          action.GetFloat(ActionFireColumnId::OffsetY),
          action.GetFloat(ActionFireColumnId::OffsetZ)};
}

/// Chooses the projectile of a fire action. The content may define different projectiles for
/// certain targets, or for higher charges of the weapon.
std::string_view ChooseProjectile(const Row& action, const Entity* target, float charge_pct) {
  using Columns = ActionFireColumnId;
  std::string_view chosen = action.GetString(Columns::Projectile, "");
  if (const auto groups = action.GetStringArray(Columns::OverrideTags); target && !groups.empty()) {
    const auto* side = target->Get<GroupComponent>();
    return side && side->IsMemberOfAny(groups) ? action.GetString(Columns::ProjectileOverride, "")
                                               : chosen;
  }

  const auto thresholds = action.GetFloatArray(Columns::ChargeOverrideValue);
  const auto projectiles = action.GetStringArray(Columns::ProjectileChargeOverride);
  if (!thresholds.empty() && thresholds.size() != projectiles.size()) {
    Debug::LogErrorFormat(
        "[Action Fire] {0}, ProjectileChargeOverride array and ChargeOverrideValue array don't "
        "have the same length",
        action.GetUid());
    return chosen;
  }
  float reached = 0;
  for (size_t i = 0; i < thresholds.size(); i++) {
    if (thresholds[i] <= reached || thresholds[i] > charge_pct) continue;
    reached = thresholds[i];
    chosen = projectiles[i];
  }
  return chosen;
}

/// The target's position. Without a target, a point at the projectile's maximum range. If
/// `info.IsToGround` is set, the point on the ground below.
Vector3 FindAimedEnd(const ProjectileInfo& info, const ProjectileShot& shot) {
  Vector3 end;
  if (shot.Target) {
    if (const auto* location = shot.Target->Get<LocationSimComponent>()) {
      end = location->GetPosition();
    }
  } else if (const auto* look = shot.Source->Get<LookSimComponent>()) {
    end = shot.StartPosition +
          Normalized(look->GetPointOfInterest() - shot.StartPosition) * info.NoHitDistance;
  }
  if (!info.IsToGround) return end;
  return GroundCheckUtils::FindGround(end, GroundCheckUtils::DEFAULT_MAX_DISTANCE, true).Point;
}

}  // namespace

void ActionFire::Trigger(Entity& entity, std::string_view action_id,
                         const TimelineParameters& parameters) {
  const RunningBattle* battle = GameService::Get().Battle.get();
  if (battle && !battle->IsMapLoaded()) return;
  const auto* health = entity.Get<HealthSimComponent>();
  const auto* location = entity.Get<LocationSimComponent>();
  const auto* aim = entity.Get<TargetSimComponent>();
  if ((health && health->IsDead()) || !location || !aim) return;
  if (const auto* character = entity.Get<CharacterComponent>();
      character && !character->IsActive()) {
    Debug::LogWarningFormat(
        "ActionFire ({1}): Cannot fire projectile as character ({0}) is not active.",
        character->CharacterUid, action_id);
    return;
  }

  const Row& action = Service::GetContentDatabase().GetRow(SheetId::ActionFire, action_id);
  Entity* aimed_at = aim->IsCurrentTargetValid() ? aim->GetTarget() : nullptr;
  ProjectileShot shot = {
      .StartPosition = location->GetSimObject()->ToWorld(ReadStartOffset(action)),
      .LocatorName = action.GetString(ActionFireColumnId::LocatorName, ""),
      .HitOffset = parameters.HitOffset.value_or(aim->GetHitOffset()),
      .Source = &entity,
      .Target = parameters.Target.value_or(aimed_at).Get(),
      .DamageRng = parameters.DamageRng,
      .ChargePct = parameters.ChargePct.value_or(1),
      .ActionFireId = action_id,
      .VFXKey = action.GetString(ActionFireColumnId::VfxKey, "")};

  ProjectileManager& projectiles = *GameService::Get().ProjectileManager;
  const ProjectileInfo& info =
      projectiles.GetOrCreatePool(ChooseProjectile(action, shot.Target, shot.ChargePct)).Info;
  switch (info.DamageLocation) {
    case ProjectileDamageLocation::Self:
      shot.EndPosition = location->GetPosition();
      shot.HitOffset = {};
      shot.Target = nullptr;
      break;
    case ProjectileDamageLocation::WorldLocation:
      if (!parameters.Location) {
        Debug::LogErrorFormat("ActionFire Sim - No world location in parameters. Required for {0}",
                              info.ProjectileId);
      }
      shot.EndPosition = parameters.Location.value_or(Vector3());
      break;
    case ProjectileDamageLocation::Target:
      shot.EndPosition = FindAimedEnd(info, shot);
      shot.IsHeadshot = shot.Target && aim->IsAimingAtHeadOf(*shot.Target);
      break;
  }

  const EntityHandle shooter(&entity);
  projectiles.ShootProjectile(info.ProjectileId, shot);
  if (shooter) SendSimEvent(EventId::ActionFireExecuted, entity);
}

Vector3 ActionFire::GetProjectileStartPosOffset(std::string_view action_id) {
  return ReadStartOffset(Service::GetContentDatabase().GetRow(SheetId::ActionFire, action_id));
}

void ActionProjectileProtection::Trigger(Entity& entity, std::string_view action_id,
                                         const TimelineParameters&) {
  using Columns = ActionProjectileProtectionColumnId;
  const Row& action =
      Service::GetContentDatabase().GetRow(SheetId::ActionProjectileProtection, action_id);
  const std::string_view key = action.GetString(Columns::Key, "");
  const std::string_view volume = action.GetString(Columns::VolumeId, "");
  ProjectileProtectionController& protections =
      *GameService::GetSim().ProjectileProtectionController;

  if (key.empty()) {
    Debug::LogErrorFormat("key is empty for action: {0}", action_id);
  } else if (!action.GetBool(Columns::Activate)) {
    protections.RemoveProtection(entity, key);
  } else if (volume.empty()) {
    Debug::LogErrorFormat("volume is empty for action: {0}", action_id);
  } else if (entity.Has<LocationSimComponent>()) {
    protections.AddProtection(entity, {.Uid = action_id,
                                       .Key = key,
                                       .VolumeId = volume,
                                       .Type = StringUtils::ParseEnum<ProjectileProtectionType>(
                                           action.GetString(Columns::Type, "")),
                                       .Tags = action.GetStringArray(Columns::Tags)});
  }
}

}  // namespace Vantor
