#pragma once

#include <string_view>

#include "entities/entity.h"
#include "platform/math/vector.h"

namespace Vantor {

struct TimelineParameters;

/// The action "act_fire_…": fires one projectile, usually at the entity's target.
class ActionFire {
 public:
  /// Fires, then sends `ActionFireExecuted`. Does nothing if the entity is dead, benched or can't
  /// aim, or while the map is loading.
  static void Trigger(Entity& entity, std::string_view action_id,
                      const TimelineParameters& parameters);
  /// The offset at which the projectile starts. The simulation measures the offset from the
  /// shooter's position, and the view from a marked point (locator) of the shooter's model.
  static Vector3 GetProjectileStartPosOffset(std::string_view action_id);
};

/// The action "act_projProtect…": adds or removes the entity's protection against projectiles (a
/// shield).
class ActionProjectileProtection {
 public:
  static void Trigger(Entity& entity, std::string_view action_id,
                      const TimelineParameters& parameters);
};

}  // namespace Vantor
