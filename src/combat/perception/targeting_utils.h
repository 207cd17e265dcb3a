#pragma once

#include <functional>
#include <optional>

#include "entities/entity.h"
#include "platform/shapes/shapes.h"

namespace Vantor {

/// Who may be aimed at, and who is nearest, in the current simulation. Searches give null when they
/// find nobody; among equals the first one wins.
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

  /// What the ray hits first, apart from entities at which `targeter` does not aim.
  static std::optional<Target> RaycastForTarget(const Entity& targeter, const Vector3& source,
                                                const Vector3& direction);
  /// Who fights in the place of a character on the bench; otherwise the target itself.
  static Entity* GetActiveCharacterFromTargetTagTeam(Entity* target);

  /// The nearest valid enemy that stands at least `min_distance` away, and has a limb within
  /// `max_distance`.
  static Entity* GetTarget(const Entity& targeter, float min_distance, float max_distance);

  using Condition = std::function<bool(Entity&)>;
  /// Among those for which `condition` holds, or all without one: also the dead and the benched.
  static Entity* GetClosestCharacter(const Entity& entity, bool should_include_players,
                                     bool should_include_npcs, const Condition& condition,
                                     bool should_prioritize_visible_targets);

  /// Whom a peer had under his aim when he saw him: nearest to the point aimed at, but not longer
  /// ago than `TargetableSimComponent` knows, and with nothing in the way. Nothing if that was
  /// nobody.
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
