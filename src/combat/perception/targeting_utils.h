#pragma once

#include <functional>
#include <optional>

#include "entities/entity.h"
#include "platform/shapes/shapes.h"

namespace Vantor {

/// Searches for targets in the current simulation. They return null if there is none; among equals
/// the first one wins.
class TargetingUtils {
 public:
  struct Target {
    /// Null for scenery.
    Pellix::Entity* Entity = nullptr;
    RayHit Hit;
  };

  /// False for characters on the bench, the dead, and those who are marked as no targets.
  static bool IsTargetValid(const Entity& entity);
  /// Parts that can be shot off, scenery that is an entity, and enemies.
  static bool IsRaycastTarget(const Entity& targeter, const Entity& entity);

  /// The first hit of the ray, ignoring entities that are no targets for `targeter`.
  static std::optional<Target> RaycastForTarget(const Entity& targeter, const Vector3& source,
                                                const Vector3& direction);
  /// For a benched character the active member of its team; otherwise the target itself.
  static Entity* GetActiveCharacterFromTargetTagTeam(Entity* target);

  /// The nearest valid enemy that stands at least `min_distance` away, and has a limb within
  /// `max_distance`.
  static Entity* GetTarget(const Entity& targeter, float min_distance, float max_distance);

  using Condition = std::function<bool(Entity&)>;
  /// Among those for which `condition` holds, or all without one: also the dead and the benched.
  static Entity* GetClosestCharacter(const Entity& entity, bool should_include_players,
                                     bool should_include_npcs, const Condition& condition,
                                     bool should_prioritize_visible_targets);

  /// The target that a peer aimed at, at the position where he saw it: the nearest to the point
  /// aimed at, within the time that `TargetableSimComponent` records, and with a free line of fire.
  /// None if there was no such target.
  static std::optional<Target> FindSeenTarget(const Entity& source, const Vector3& origin,
                                              const Vector3& direction);

  /// Between where `source` looks and `other`, seen from above: 0 to 180. Both need a location.
  static float GetAngleDegToEntity(const Entity& source, const Entity& other);
  /// Among the enemies in play that `source` sees, giants aside.
  static Entity* GetEnemyClosestToAim(const Entity& source);
  /// The same as found once in a step, if it is at most so many degrees beside the aim.
  static Entity* GetEnemyClosestToAimInRange(const Entity& source, float degree_range);
};

}  // namespace Vantor
