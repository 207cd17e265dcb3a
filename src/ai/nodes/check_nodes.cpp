// Nodes that check a condition. They change nothing.

#include "ai/nodes/game_nodes.h"
#include "combat/abilities/ability_sim_component.h"
#include "combat/entity_utils.h"
#include "combat/melee/melee_attack_sim_component.h"
#include "combat/melee/melee_defense_sim_component.h"
#include "combat/perception/aggro.h"
#include "combat/perception/ai_targeting_component.h"
#include "combat/perception/vision.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/rotation_components.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "teams/character_utils.h"

namespace Vantor {
namespace {

// Null means either that the entity can't target at all or that it has no target now.
Entity* GetFocusTargetOf(const Entity& entity) {
  const auto* targeting = entity.Get<AITargetingComponent>();
  return targeting ? targeting->GetFocusTarget() : nullptr;
}

/// The entity's target; null unless both have a location.
const Entity* GetLocatedTargetOf(const Entity& entity) {
  const Entity* target = GetFocusTargetOf(entity);
  // Callers read both positions without a further check, so this one must cover the target as well
  // as the entity.
  return target && target->Has<LocationSimComponent>() && entity.Has<LocationSimComponent>()
             ? target
             : nullptr;
}

bool SeesTarget(const VisionComponent& vision) {
  // Without a target, `CanSee` receives null.
  return vision.CanSee(GetFocusTargetOf(*vision.GetAttachedEntity()));
}

/// With `Vision`, the target must be in vision range. Other options only require a target.
bool IsTargetInRange(const Entity& entity, RangeOption range) {
  const Entity* target = GetLocatedTargetOf(entity);
  // The null check must come first, since the range check dereferences the target.
  return target &&
         (range != RangeOption::Vision || CharacterUtils::IsInVisionRange(entity, *target));
}

bool IsTargetWithin(const Entity& entity, float range) {
  const Entity* target = GetLocatedTargetOf(entity);
  // `IsInRange` takes the squared distance, so a range of 10 is passed as 100.
  return target && CharacterUtils::IsInRange(entity, *target, range * range);
}

bool IsFacingTarget(const RotationSimComponent& rotation, float degrees) {
  const Entity& entity = *rotation.GetAttachedEntity();
  const Entity* target = GetLocatedTargetOf(entity);
  if (!target) return false;
  // Points from the entity to its target. Both locations exist here, as `GetLocatedTargetOf` has
  // checked them.
  Vector3 way = target->Get<LocationSimComponent>()->GetPosition() -
                entity.Get<LocationSimComponent>()->GetPosition();
  // Height doesn't count, so a target on a roof straight ahead is still faced. For a target at (6,
  // 0, 8), seen from the origin while looking along Z, the angle is about 36.9 degrees: 36 fails
  // and 37 passes.
  way.Y = 0;
  return AngleBetween(rotation.GetCurrentFacingDir(), way) <= degrees;
}

bool IsSubjectInCover(const Entity& entity, EntityOption who) {
  // Any option other than `Self` means the target, and without one the check fails.
  const Entity* subject = who == EntityOption::Self ? &entity : GetFocusTargetOf(entity);
  return subject && EntityUtils::IsInCover(*subject);
}

bool HasMovementLink(const NodeMovementComponent& walk, NodeLinkType type) {
  const NodePoint* point = walk.GetCurrentNode();
  // A link of the right type isn't enough: the entity must also satisfy its restrictions, so the
  // same point can give different results for two entities.
  return point && point->GetOutgoingLink(type, [&](const NodeLink& link) {
    return walk.DoesEntitySatisfyLinkRestrictions(link);
  });
}

}  // namespace

void AddCheckNodes(BehaviorNodeTypes& types) {
  using Ability = const AbilitySimComponent;
  using Aggro = const AIAggroComponent;
  using Melee = const MeleeAttackSimComponent;
  using Stance = const StanceSimComponent;
  using Weapon = const WeaponSimComponent;
  // The function's first parameter names the component that the node needs, and the node fails if
  // the entity lacks it. That is why the functions below don't check for null. Most of these types
  // are const, so the compiler refuses a check that would change its component.
  const auto add = [&](auto... row) { types.push_back(BehaviorNodeType::Leaf(row...)); };
  // For checks with a single limit. Its type comes from the function's second parameter: degrees
  // as a float, times as a uint.
  const auto add_threshold = [&](std::string_view name, auto check) {
    add(name, check, "threshold", "Threshold: {0}");
  };

  // Takes the entity itself, because `GetFocusTargetOf` already deals with a missing component.
  add("HasTargetCheckNode", [](Entity& entity) { return GetFocusTargetOf(entity) != nullptr; });
  add("CanSeeTargetNode", SeesTarget);
  add("InRangeCheckNode", IsTargetInRange, "rangeOption", "Range Option: {0}");
  add("InRangeConstCheckNode", IsTargetWithin, "range", "Range: {0}");
  add_threshold("IsFacingTargetCheckNode", IsFacingTarget);

  add("InCombatCheckNode", [](Aggro& aggro) { return aggro.IsInCombat(); });
  // A lower bound that includes the limit: after 450 in combat, 450 passes and 451 fails.
  add_threshold("TimeInCombatCheckNode",
                [](Aggro& aggro, uint32_t time) { return aggro.TimeInCombat >= time; });
  // Here and in the next check the limit is an upper bound, so a larger threshold accepts events
  // that lie further back.
  add_threshold("HasSwappedRecentlyCheckNode",
                [](Aggro& aggro, uint32_t time) { return aggro.TimeSinceSwappedIn <= time; });
  add_threshold("IsHitRecentlyCheckNode",
                [](Aggro& aggro, uint32_t time) { return aggro.TimeSinceLastAttackerHit <= time; });

  // Looks at heat but not at the cooldown, which has its own check below. A tree that wants to
  // shoot at once must ask both.
  add("CanFireWeaponCheckNode",
      [](Weapon& weapon) { return weapon.IsEnabled() && !weapon.IsCoolingFromHeat(); });
  add("IsAttackingCheckNode", [](Weapon& weapon) { return weapon.IsAttacking(); });
  add("IsWeaponOnCooldownCheckNode", [](Weapon& weapon) { return !weapon.IsCooledDown(); });
  add("HasAbilityCheckNode", [](Ability& ability) { return ability.HasAbility(); });
  add("IsAbilityActiveCheckNode", [](Ability& ability) { return ability.IsActive(); });
  add("IsAbilityOnCooldownCheckNode", [](Ability& ability) { return ability.IsInCooldown(); });
  // The body can return true because the node fails before it if the component is missing. The
  // component's presence is the whole check, here and in the next one.
  add("HasMeleeAttackCheckNode", [](Melee&) { return true; });
  add("HasMeleeDefenseCheckNode", [](MeleeDefenseSimComponent&) { return true; });
  add("CanUseMeleeAttackCheckNode",
      [](Melee& melee) { return melee.AreAllMeleeConditionsSatisfied(); });
  add("IsMeleeAttackOnCooldownCheckNode", [](Melee& melee) { return melee.IsInCooldown(); });

  // Reads the target through the entity, so with `Target` it fails until some node has chosen one.
  add("IsInCoverCheckNode", IsSubjectInCover, "entityOption");
  add("IsInIdleStanceCheckNode", [](Stance& stance) { return stance.IsIdle(); });
  // Warming up counts as ready, in line with `RaiseWeapon`, so this passes straight after the
  // weapon was told to get ready.
  add("IsInReadyStanceCheckNode",
      [](Stance& stance) { return stance.IsWarmingUp() || stance.IsReady(); });
  add("IsMovingCheckNode",
      [](MovementSimComponent& body) { return body.IsEnrouteToDestination(); });
  add("IsRotatingCheckNode", [](RotationSimComponent& body) { return body.IsRotating(); });
  // Tests the current point only and starts no movement.
  add("HasMovementLinkNode", HasMovementLink, "nodeLinkType", "Node Link Type: {0}");
}

}  // namespace Vantor
