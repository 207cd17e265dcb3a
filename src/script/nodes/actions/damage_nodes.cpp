// Nodes that damage entities. Those that "apply" damage ignore roles and buffs; those that "deal"
// damage treat it like any attack.

#include <algorithm>
#include <optional>

#include "combat/destructibles/damageable_piece_component.h"
#include "combat/entity_utils.h"
#include "combat/health/damage_manager.h"
#include "combat/health/rounding.h"
#include "combat/projectiles/reusable_volume.h"
#include "content/schema/sheet_id.h"
#include "core/logging/debug.h"
#include "core/utils/easing.h"
#include "entities/characters/character_component.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/zones/collision_volumes.h"
#include "game/event_observers.h"
#include "script/nodes/actions/action_kit.h"
#include "script/nodes/actions/action_nodes.h"
#include "script/nodes/actions/health_area.h"
#include "shared_support/integers.h"
#include "teams/character_utils.h"

namespace Vantor {

// Damages entities for script nodes in two ways. The `Apply...` functions collect victims from a
// sphere or waypoint prism, change their health directly and then send an event for each. The
// `Deal...` functions fill a `ScriptBlow`, which filters victims by tags and enmity and passes
// each hit to `DamageManager`. Both ways share `FallOff`, which turns an entity's distance into
// the damage that is left. The table at the end binds these functions to node and port names, and
// `AddDamageNodes` registers it.
PELLIX_ENUM(FallOffType, None, Linear, Quadratic, Exponential);

namespace {

using EntityList = ListValue<Entity*>;
using TextList = ListValue<TextValue>;

/// A sphere in which damage falls off over the squared distance, from all of it at the inner radius
/// to none at the outer one. Damage doesn't fall off if `Type` is `None`.
struct FallOff {
  /// The damage that is left of `whole` at the entity's distance. Empty, with an error in the log,
  /// if invalid radii prevent the calculation.
  std::optional<float> Scale(float whole, const Entity& entity) const {
    // Works on squared distances throughout. With radii 2 and 4 and an entity at distance 3,
    // `beyond` is 9 - 4 = 5 and `span` is 16 - 4 = 12, so a linear curve leaves 7/12 of the
    // damage: 70 of 120.
    const Vector3 offset = entity.Get<LocationSimComponent>()->GetPosition() - Center;
    const float beyond = Dot(offset, offset) - InnerRadius * InnerRadius;
    const EasingDelegate ease = Easing::GetDelegate(Type);
    // This comes before the check of the radii, so entities inside the inner radius take the whole
    // damage, and a missing curve never leads to the error below.
    if (beyond < 0 || !ease) return whole;
    const float span = OuterRadius * OuterRadius - InnerRadius * InnerRadius;
    // Equal radii end up here too. A span of zero would make the curve divide by zero.
    if (span <= 0) {
      Debug::LogError("Fall Off Distance Error: Change Radii");
      return std::nullopt;
    }
    // The centre of an entity at the sphere's edge may be outside. There, some curves would return
    // more damage again.
    return ease(std::min(beyond, span), whole, -whole, span);
  }

  Vector3 Center;
  float InnerRadius;
  // Must equal the radius of the sphere that collects the entities, as it does in both callers.
  // Entities beyond it would count as being at the edge.
  float OuterRadius;
  EaseType Type;
};

// Maps by position, so `kTypes` must keep the order of `FallOffType`. A value outside the enum,
// even a negative one, which becomes a huge `size_t`, means no fall-off.
EaseType ToEaseType(FallOffType type) {
  constexpr EaseType kTypes[] = {EaseType::None, EaseType::Linear, EaseType::QuadOut,
                                 EaseType::ExpoOut};
  const auto index = static_cast<size_t>(type);
  return index < std::size(kTypes) ? kTypes[index] : EaseType::None;
}

using WaypointsId = NameOf<MapSheetId::Waypoints>;

// Throws both when there is no map and when the map lacks the set, so callers get a usable prism
// or don't go on to damage anyone.
CollisionPrism MakeWaypointPrism(const WaypointsId& set_uid, const Vector3& origin, float height) {
  SimMap* map = GameService::GetSim().Map.Get();
  const WaypointSet* set = map ? map->GetWaypointSetManager().Find(set_uid.Get()) : nullptr;
  if (!set) throw ArgumentException(Format("The map has no waypoints \"{0}\"", set_uid.Get()));
  return set->CreatePrism(origin, height);
}

// Nodes that apply damage

/// `whole`: the damage before any fall-off.
void ApplyDamageTo(const Script& script, Entity& entity, int damage, int whole) {
  // The handle is taken before the damage, because the damage may remove the entity. It is tested
  // again before the event is sent, so no event carries an entity that is gone.
  const EntityHandle victim = &entity;
  EntityDamagedEventInfo info;
  info.DamageDealt =
      entity.Get<HealthSimComponent>()->ApplyDamage(damage, HealthModifierType::ScriptDamage);
  info.Source = script.GetEntity();
  info.Attacked = victim.Get();
  // Based on `whole`, so fall-off doesn't lower it: a hit of 50 left from 100 still reports 200.
  // The saturated sum keeps a huge value from overflowing.
  info.MaxPossibleDamage = Portway::SharedUtils::AddSaturated(whole, whole);
  if (victim) SendSimEvent(EventId::EntityDamaged, info);
}

// Compares by address. Without a list, nobody is spared.
bool IsListed(const EntityList& list, const Entity& entity) {
  return list && std::ranges::find(*list, &entity) != list->end();
}

void ApplyDamage(Script& script, Self self, int32_t damage) {
  // `ApplyDamageTo` uses the health component without a check, so an entity that has none must be
  // turned away here.
  if (!ComponentOf<HealthSimComponent>(self.Entity)) return;
  ApplyDamageTo(script, *self.Entity, damage, damage);
}

void ApplyAreaDamage(Script& script, const Vector3& position, float inner_radius,
                     float outer_radius, int32_t damage, FallOffType type,
                     const EntityList& spared) {
  const FallOff fall_off{position, inner_radius, outer_radius, ToEaseType(type)};
  CollisionSphere sphere(position, outer_radius);
  VisitHealthIn(sphere, [&](Entity& entity) {
    if (IsListed(spared, entity)) return;
    // Tests whether there is a result, not whether it is above zero. An entity at the very edge is
    // still hit for 0 and gets its event, while invalid radii skip it.
    if (const auto left = fall_off.Scale(static_cast<float>(damage), entity)) {
      ApplyDamageTo(script, entity, RoundToPoints(*left), damage);
    }
  });
}

// Has no fall-off: each entity in the prism that isn't spared takes the full `damage`, wherever it
// stands.
void ApplyCustomAreaDamage(Script& script, const WaypointsId& set_uid, const Vector3& origin,
                           float height, int32_t damage, const EntityList& spared) {
  CollisionPrism prism = MakeWaypointPrism(set_uid, origin, height);
  VisitHealthIn(prism, [&](Entity& entity) {
    if (!IsListed(spared, entity)) ApplyDamageTo(script, entity, damage, damage);
  });
}

// Nodes that deal damage

/// The damage that one trigger of a node deals, to any number of entities.
struct ScriptBlow {
  // Characters take `StandardDamage` and damageable pieces `EnvironmentalDamage`. Anything else,
  // or an entity without health, only causes a warning.
  void DealTo(Entity& entity, float critical_modifier = 0) const {
    constexpr std::string_view kNamespace = "Vantor.Script.Nodes.Actions.Health.Damage.";
    const bool is_character = entity.Has<CharacterComponent>();
    if (!entity.Has<HealthSimComponent>()) {
      Debug::LogWarningFormat("[{0}{1}] Entity has no health component! entity:{2}", kNamespace,
                              NodeName, entity.ToText());
    } else if (!is_character && !entity.Has<DamageablePieceComponent>()) {
      Debug::LogWarningFormat("[{0}{1}]: Dealing damage to an invalid entity type!", kNamespace,
                              NodeName);
    } else {
      // Only a script with its own random generator triggers procs. A buff's script has none, and
      // so cannot trigger itself.
      DamageManager::DamageEntity(is_character ? StandardDamage : EnvironmentalDamage, entity,
                                  {.Source = Source.GetInstanceId(),
                                   .Type = HealthModifierType::ScriptDamage,
                                   .CriticalModifier = critical_modifier,
                                   .Tags = Tags.Get(),
                                   .Rng = Dealer.GetLaunchRand().get()});
    }
  }

  /// Damages entities with all `required` tags and no `forbidden` one. If there is a source, only
  /// its enemies are damaged.
  void DealIn(ICollisionVolume& volume, const TextList& required, const TextList& forbidden,
              const FallOff* fall_off = nullptr) const {
    const TagList all_of(required);
    const TagList none_of(forbidden);
    // Asks for the id rather than the entity. If the source had an id but its entity is gone, this
    // stays true and the test below rejects everyone, instead of the blow suddenly hitting friends
    // as if it had no source.
    const bool has_source = !Source.GetInstanceId().IsEmpty();
    VisitHealthIn(volume, [&](Entity& entity) {
      if (!EntityTagUtils::HasAllTags(entity, all_of.Get()) ||
          EntityTagUtils::HasAnyTag(entity, none_of.Get()) ||
          (has_source && !(Source && CharacterUtils::IsCharacterAnEnemy(entity, *Source.Get())))) {
        return;
      }
      // Scaling 1 gives the fraction that is left, and subtracting 1 turns it into a modifier: 1
      // becomes 0, the default of `DealTo`, and 0.25 becomes -0.75. The base damage itself is
      // passed on unreduced.
      const std::optional<float> left = fall_off ? fall_off->Scale(1, entity) : 1;
      if (left) DealTo(entity, *left - 1);
    });
  }

  // Used only in warnings. The members are filled by position, so their order must match the
  // braces in the functions below.
  std::string_view NodeName;
  // A reference, so a blow must not outlive the script's trigger. The functions below use each
  // blow within one statement.
  const Script& Dealer;
  int StandardDamage;
  int EnvironmentalDamage;
  EntityHandle Source;
  TagList Tags;
};

// Hits the one entity without the tag and enemy filters of `DealIn`, so a source can damage its
// friends or itself here.
void DealDamage(Script& script, Entity* entity, int32_t standard, int32_t environmental,
                Entity* source, const TextList& tags) {
  if (!entity) return;
  ScriptBlow{"DealDamageNode", script, standard, environmental, source, TagList(tags)}.DealTo(
      *entity);
}

// Takes an `EaseType` directly, unlike `ApplyAreaDamage`, whose `FallOffType` offers just four
// choices.
void DealAreaDamage(Script& script, const Vector3& position, float inner_radius, float outer_radius,
                    int32_t standard, int32_t environmental, EaseType type,
                    const TextList& required, const TextList& forbidden, Entity* source,
                    const TextList& tags) {
  const FallOff fall_off{position, inner_radius, outer_radius, type};
  CollisionSphere sphere(position, outer_radius);
  ScriptBlow{"DealAreaDamageNode", script, standard, environmental, source, TagList(tags)}.DealIn(
      sphere, required, forbidden, &fall_off);
}

// Passes no fall-off, so each entity that gets through the filters is dealt damage with a modifier
// of 0.
void DealCustomAreaDamage(Script& script, const WaypointsId& set_uid, const Vector3& origin,
                          float height, int32_t standard, int32_t environmental,
                          const TextList& required, const TextList& forbidden, Entity* source,
                          const TextList& tags) {
  CollisionPrism prism = MakeWaypointPrism(set_uid, origin, height);
  ScriptBlow{"DealCustomAreaDamageNode", script, standard, environmental, source, TagList(tags)}
      .DealIn(prism, required, forbidden);
}

void DealDamageInVolume(Script& script, Kept<ReusableVolume>& kept,
                        const NameOf<SheetId::Volumes>& uid, const Vector3& position,
                        const Vector3& rotation, int32_t standard, int32_t environmental,
                        const TextList& required, const TextList& forbidden, Entity* source,
                        const TextList& tags) {
  // Only the rotation about Y is used; X and Z are ignored. Without a volume, the node does
  // nothing.
  ICollisionVolume* volume = kept.Value.Place(uid.Get(), position, rotation.Y);
  if (!volume) return;
  ScriptBlow{"DealDamageInVolumeNode", script, standard, environmental, source, TagList(tags)}
      .DealIn(*volume, required, forbidden);
}

// Ports are listed in the order of the function's parameters, leaving out `Script` and `Kept`,
// which aren't ports. Reordering parameters of the same type, such as the two damages, would swap
// them without a compile error.
const NodeFunction kDamageActions[] = {
    {"ApplyDamageNode", {"Entity", "Damage"}, ApplyDamage},
    {"ApplyAreaDamageNode",
     {"Position", "InnerRadius", "OuterRadius", "Damage", "FallOffType", "Exclude Entities"},
     ApplyAreaDamage},
    {"ApplyCustomAreaDamageNode",
     {"Area Waypoint Set UID", "Origin Position", "Height", "Damage", "Exclude Entities"},
     ApplyCustomAreaDamage},
    {"DealDamageNode",
     {"Entity", "Standard Damage", "Environmental Damage", "Source", "Tags"},
     DealDamage},
    {"DealAreaDamageNode",
     {"Position", "Inner Radius", "Outer Radius", "Standard Damage", "Environmental Damage",
      "Fall Off Type", "Include Filters", "Exclude Filters", "Source", "Tags"},
     DealAreaDamage},
    {"DealCustomAreaDamageNode",
     {"Area Waypoint Set UID", "Origin Position", "Height", "Standard Damage",
      "Environmental Damage", "Include Filters", "Exclude Filters", "Source", "Tags"},
     DealCustomAreaDamage},
    {"DealDamageInVolumeNode",
     {"Volume Uid", "Position", "Rotation", "Standard Damage", "Environmental Damage",
      "Include Filters", "Exclude Filters", "Source", "Tags"},
     DealDamageInVolume},
};

}  // namespace

void AddDamageNodes(NodeTypes& types) {
  // The prefix is the same as `kNamespace` in `ScriptBlow::DealTo`, so warnings show the full name
  // of the node. Change both together.
  types.AddFunctions("Vantor.Script.Nodes.Actions.Health.Damage.{0}", kDamageActions);
}

}  // namespace Vantor
