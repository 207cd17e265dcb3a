// Nodes by which abilities fire projectiles, and protect against them.

#include "combat/abilities/ability_sim_component.h"
#include "combat/projectiles/projectile_manager.h"
#include "combat/projectiles/projectile_protection.h"
#include "combat/weapons/target_sim_component.h"
#include "content/schema/sheet_id.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/zones/world_queries.h"
#include "match/running_battle.h"
#include "script/nodes/actions/action_kit.h"
#include "script/nodes/actions/action_nodes.h"

namespace Vantor {

namespace {

/// Searches from a little above, since a search from the floor itself would miss it.
Vector3 PutOnGround(const Vector3& point) {
  return GroundCheckUtils::FindGround(point + Vector3::Up(), GroundCheckUtils::DEFAULT_MAX_DISTANCE,
                                      true)
      .Point;
}

/// The position at `distance` from `start`, in the direction of `point`.
Vector3 GoToward(const Vector3& start, const Vector3& point, float distance) {
  // The distance is not limited by how far away `point` is. From the origin toward (0, 30, 40), a
  // distance of 12 gives (0, 7.2, 9.6).
  return start + Normalized(point - start) * distance;
}

/// False if the target has no location.
bool AimAtTarget(const ProjectileInfo& info, ProjectileShot& shot) {
  // The caller has checked that there is a target; here it may still lack a location, and then
  // nothing in the shot is changed.
  const auto* target = shot.Target->Get<LocationSimComponent>();
  if (!target) return false;
  shot.EndPosition = target->GetPosition();
  if (info.ArcHeight > 0) {
    // A plain arc has the target's distance and height, but goes where the thrower looks.
    const auto* look = shot.Source->Get<LookSimComponent>();
    // A TargetArc goes to the target itself, and so does a plain arc whose source has no look
    // component.
    const bool follows_look = look && info.MovementType != ProjectileMovementType::TargetArc;
    // The length includes the height difference: from the origin to a target at (6, 2, 8) it is
    // the root of 104, about 10.2. A thrower who looks toward (0, 30, 40) then throws to about
    // 8.16 on the Z axis.
    shot.EndPosition =
        GoToward(shot.StartPosition, follows_look ? look->GetPointOfInterest() : shot.EndPosition,
                 Length(target->GetGroundPosition() - shot.StartPosition));
    // Replaces the height that came from the look direction, which may point far above or below
    // the target.
    shot.EndPosition.Y = target->GetPosition().Y;
  }
  // Comes after the arc, so that the final point is the one put on the ground. A shot to the
  // ground keeps no hit offset and is not tested for a headshot.
  if (info.IsToGround) {
    shot.HitOffset = {};
    shot.EndPosition = PutOnGround(shot.EndPosition);
  } else {
    // Fire has rejected sources without a TargetSimComponent, so the pointer is used unchecked.
    shot.IsHeadshot = shot.Source->Get<TargetSimComponent>()->IsAimingAtHeadOf(*shot.Target);
  }
  return true;
}

// Shoots NoHitDistance far along the look direction. Without a look component the end position
// stays as it was in the shot, apart from being put on the ground if the projectile asks for it.
void AimAtNobody(const ProjectileInfo& info, ProjectileShot& shot) {
  if (const auto* look = shot.Source->Get<LookSimComponent>()) {
    shot.EndPosition = GoToward(shot.StartPosition, look->GetPointOfInterest(), info.NoHitDistance);
  }
  if (info.IsToGround) shot.EndPosition = PutOnGround(shot.EndPosition);
}

/// Sets where the shot ends; false if it cannot be fired.
bool AimAbilityShot(const ProjectileInfo& info, ProjectileShot& shot) {
  // The content row decides what the shot is aimed at. False comes from AimAtTarget alone; the
  // other ways return true or throw.
  switch (info.DamageLocation) {
    case ProjectileDamageLocation::Self:
      // Fire has made sure that the source has a location.
      shot.EndPosition = shot.Source->Get<LocationSimComponent>()->GetPosition();
      break;
    case ProjectileDamageLocation::WorldLocation: {
      const auto* ability = shot.Source->Get<AbilitySimComponent>();
      if (!ability) throw ArgumentException("The source has no ability that knows a place");
      const auto place = ability->GetParamLocation();
      if (!place) {
        Debug::LogErrorFormat("ActionFire Sim - No world location in parameters. Required for {0}",
                              info.ProjectileId);
      }
      // Without a place the shot still goes off, toward the origin, and the node reports success;
      // the logged error is the sole sign of it.
      shot.EndPosition = place.value_or(Vector3());
      break;
    }
    case ProjectileDamageLocation::Target:
      if (shot.Target) return AimAtTarget(info, shot);
      AimAtNobody(info, shot);
      break;
  }
  return true;
}

/// The node's shots report their hits to it for as long as the script exists.
class AbilityFireProjectileNode final : public ScriptNode {
  // Registers the projectile ahead of the battle. An empty id is warned about here, where the
  // script's name is at hand, and there is nothing to register for it.
  void Preload() override {
    const TextValue id = projectile_id_.GetValue();
    if (id.Get().empty()) {
      Debug::LogWarning("[AbilityFireNode]: Missing projectileId for " + GetScript().GetName());
    } else if (BattleNeeds* needs = GetBattleNeeds()) {
      needs->RegisterProjectile(id.Get());
    }
  }

  // Calls one of the two exits per trigger, or neither if aiming throws.
  void Trigger(Flow flow) { (Fire() ? success_ : fail_).Call(flow); }

  bool Fire() {
    Entity* source = source_.GetValue();
    const auto& battle = GameService::Get().Battle;
    const auto* location = ComponentOf<LocationSimComponent>(source);
    // The aiming functions use the location and the TargetSimComponent of the source unchecked, so
    // a source that lacks either must stop here. The location is tested before `source` is
    // dereferenced. Without a battle there is no map to wait for, and the check is passed over.
    if ((battle && !battle->IsMapLoaded()) || !location || !source->Has<TargetSimComponent>()) {
      return false;
    }
    const TextValue id = projectile_id_.GetValue();
    // Sources that are not characters skip this check and may fire.
    if (const auto* character = source->Get<CharacterComponent>();
        character && !character->IsActive()) {
      Debug::LogWarningFormat(
          "AbilityFireProjectileNode ({1}): Cannot fire projectile as character ({0}) is not "
          "active.",
          character->CharacterUid, id.Get());
      return false;
    }

    // The shot gets what Get() returns from these values, so they are kept in locals until
    // ShootProjectile has returned.
    const TextValue locator = locator_name_.GetValue();
    const TextValue vfx_key = vfx_key_.GetValue();
    // The end position and the headshot flag are not set here; AimAbilityShot fills them in. The
    // start is the ground position, which the arc's distance is also measured from.
    ProjectileShot shot{.StartPosition = location->GetGroundPosition(),
                        .LocatorName = locator.Get(),
                        .HitOffset = hit_offset_.GetValue(),
                        .Source = source,
                        .Target = target_.GetValue(),
                        .DamageRng = GetScript().GetLaunchRand(),
                        .OnHit = on_hit_callback_.Get(),
                        .OnReachDestination = on_destination_callback_.Get(),
                        .WarningId = static_cast<uint32_t>(warning_id_.GetValue()),
                        .VFXKey = vfx_key.Get()};
    ProjectileManager& projectiles = *GameService::Get().ProjectileManager;
    // Aiming depends on the projectile's content row, so the pool that holds it is fetched, or
    // created, before the shot.
    if (!AimAbilityShot(projectiles.GetOrCreatePool(id.Get()).Info, shot)) return false;
    projectiles.ShootProjectile(id.Get(), shot);
    return true;
  }

  // Runs when the projectile hits, possibly long after Trigger has returned, and hence with a new
  // Flow. The position is stored first so that nodes behind On Hit can read it. Shots in flight
  // together share this output, so it holds the latest hit.
  void OnHit(const Vector3& position) {
    hit_location_.Value = position;
    on_hit_.Call(Flow());
  }
  void OnDestination() { on_destination_.Call(Flow()); }

  WeakCallback<&AbilityFireProjectileNode::OnHit> on_hit_callback_{this};
  WeakCallback<&AbilityFireProjectileNode::OnDestination> on_destination_callback_{this};
  ScriptInput<&AbilityFireProjectileNode::Trigger> trigger_{this, "Trigger"};
  SelfInput source_{this, "Source"};
  ValueInput<Entity*> target_{this, "Target"};
  ValueInput<Vector3> hit_offset_{this, "Hit Offset"};
  NameInput<SheetId::Projectiles> projectile_id_{this, "Projectile Id"};
  ValueInput<TextValue> locator_name_{this, "Locator Name"};
  ValueInput<int32_t> warning_id_{this, "Warning Id"};
  ValueInput<TextValue> vfx_key_{this, "Vfx Key"};
  ScriptOutput success_{this, "Fire Success"};
  ScriptOutput fail_{this, "Fire Fail"};
  ScriptOutput on_hit_{this, "On Hit"};
  StoredOutput<Vector3> hit_location_{this, "Hit Location"};
  ScriptOutput on_destination_{this, "On Destination"};
};

/// "OnCollide" only fires in the client's simulation, since the view sends the event.
class AbilityProjectileProtectionNode final : public ScriptNode {
  // One body serves both inputs. A missing entity changes nothing and still leads to Out, while an
  // empty key, or an empty volume on Apply, is logged and ends the flow.
  template <bool should_apply>
  void Switch(Flow flow) {
    if (Entity* entity = entity_.GetValue()) {
      const TextValue key = key_.GetValue();
      if (key.Get().empty()) return Debug::LogError("key is empty for action");
      if (!should_apply) {
        GameService::GetSim().ProjectileProtectionController->RemoveProtection(*entity, key.Get());
        // From here on OnCollide stays silent until the next Apply.
        listener_.Stop();
      } else if (!Apply(*entity, key.Get())) {
        return;
      }
    }
    out_.Call(flow);
  }

  // False for an empty volume alone. An entity without a location gets no protection, yet the
  // script goes on.
  bool Apply(Entity& entity, std::string_view key) {
    const TextValue volume = volume_id_.GetValue();
    if (volume.Get().empty()) {
      Debug::LogError("volume is empty for action");
      return false;
    }
    if (!entity.Has<LocationSimComponent>()) return true;
    // Owns copies of the tags, so it must live until AddProtection has returned.
    const TagList tags(filter_tags_.GetValue());
    GameService::GetSim().ProjectileProtectionController->AddProtection(
        entity, {.Key = key,
                 .VolumeId = volume.Get(),
                 .Type = StringUtils::ParseEnum<ProjectileProtectionType>(type_.GetValue().Get()),
                 .Tags = tags.Get()});
    listener_.Start(EventId::ProjectileDeflectedView);
    return true;
  }

  // The event tells of deflections by any protection, so those of other owners and keys are
  // filtered out. Entity and Key are read at the time of the event, not of Apply: if the script
  // changes Key in between, deflections under the old key are ignored.
  void OnDeflected(Object* cookie) {
    const auto* deflection = dynamic_cast<ProjectileProtectionEventData*>(cookie);
    if (!deflection || deflection->Owner != entity_.GetValue() ||
        deflection->Key != key_.GetValue().Get()) {
      return;
    }
    deflect_location_.Value = deflection->ProjectilePosition;
    on_collide_.Call(Flow());
  }

  EventListener<&AbilityProjectileProtectionNode::OnDeflected> listener_{this};
  ScriptInput<&AbilityProjectileProtectionNode::Switch<true>> apply_{this, "Apply"};
  ScriptInput<&AbilityProjectileProtectionNode::Switch<false>> remove_{this, "Remove"};
  SelfInput entity_{this, "Entity"};
  ValueInput<TextValue> key_{this, "Key"};
  ValueInput<ListValue<TextValue>> filter_tags_{this, "FilterTags"};
  NameInput<SheetId::Volumes> volume_id_{this, "VolumeId"};
  NameInput<&kOneOf<ProjectileProtectionType>> type_{this, "Type"};
  ScriptOutput out_{this, "Out"};
  ScriptOutput on_collide_{this, "OnCollide"};
  StoredOutput<Vector3> deflect_location_{this, "DeflectLocation"};
};

}  // namespace

void AddAbilityProjectileNodes(NodeTypes& types) {
  types.Add<AbilityFireProjectileNode>(
      "Vantor.Script.Nodes.Actions.Abilities.AbilityFireProjectileNode");
  types.Add<AbilityProjectileProtectionNode>(
      "Vantor.Script.Nodes.Actions.Abilities.AbilityProjectileProtectionNode");
}

}  // namespace Vantor
