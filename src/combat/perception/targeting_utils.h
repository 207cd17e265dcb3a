#pragma once

#include <functional>
#include <optional>

#include "entities/entity.h"
#include "platform/shapes/shapes.h"

namespace Vantor {

/// Searches for targets in the current simulation. The searches return null if there is no
/// suitable target, and the first one if several are equally suitable.
class TargetingUtils {
 public:
  struct Target {
    /// The entity that the ray has hit; null if the hit object has none.
    Pellix::Entity* Entity = nullptr;
    RayHit Hit;
  };

  /// False for entities that are benched, dead, or marked as not targetable.
  static bool IsTargetValid(const Entity& entity);
  /// Whether an aiming ray of `targeter` stops at the entity. Enemies, scenery and pieces of
  /// destructible objects stop the ray, unless they are dead, benched or not targetable.
  static bool IsRaycastTarget(const Entity& targeter, const Entity& entity);

  /// The first hit of the ray, ignoring entities for which `IsRaycastTarget` is false.
  static std::optional<Target> RaycastForTarget(const Entity& targeter, const Vector3& source,
                                                const Vector3& direction);
  /// If the target is on the bench, returns the active character of its tag team, if there is one.
  /// In all other cases, returns the target itself.
  static Entity* GetActiveCharacterFromTargetTagTeam(Entity* target);

  /// The nearest valid enemy that is at least `min_distance` away and has a collider within
  /// `max_distance`.
  static Entity* GetTarget(const Entity& targeter, float min_distance, float max_distance);

  using Condition = std::function<bool(Entity&)>;
  /// The nearest character that meets `condition`, which may be empty. Dead and benched characters
  /// are included.
  static Entity* GetClosestCharacter(const Entity& entity, bool should_include_players,
                                     bool should_include_npcs, const Condition& condition,
                                     bool should_prioritize_visible_targets);

  /// Lag compensation: finds the target at which a remote player was aiming. Searches the targets'
  /// recent positions, because the player's device shows them slightly late. Empty if there was no
  /// target or the line of fire was blocked.
  static std::optional<Target> FindSeenTarget(const Entity& source, const Vector3& origin,
                                              const Vector3& direction);

  /// The horizontal angle between the direction in which `source` looks and `other`, from 0 to 180.
  /// Both must have a location.
  static float GetAngleDegToEntity(const Entity& source, const Entity& other);
  /// The enemy at the smallest angle to the direction in which `source` aims. Ignores very large
  /// characters (`CharacterComponent::IsGiant`), and enemies that are dead, benched or not visible
  /// to `source`.
  static Entity* GetEnemyClosestToAim(const Entity& source);
  /// Like `GetEnemyClosestToAim`, but returns null if the angle is larger than `degree_range`. The
  /// enemy is cached until the aim is updated.
  static Entity* GetEnemyClosestToAimInRange(const Entity& source, float degree_range);
};

}  // namespace Vantor
