#pragma once

#include <string_view>

#include "entities/entity.h"
#include "platform/math/vector.h"

namespace Vantor {

struct TimelineParameters;

/// The action "act_fire_…": one projectile at what the entity aims at.
class ActionFire {
 public:
  /// Fires and then sends `ActionFireExecuted`, unless the entity is dead or has no aim.
  static void Trigger(Entity& entity, std::string_view action_id,
                      const TimelineParameters& parameters);
  /// Where the shot starts: in the space of the shooter, and for its view in that of the locator.
  static Vector3 GetProjectileStartPosOffset(std::string_view action_id);
};

/// The action "act_projProtect…": puts a protection up around the entity, or takes it down.
class ActionProjectileProtection {
 public:
  static void Trigger(Entity& entity, std::string_view action_id,
                      const TimelineParameters& parameters);
};

}  // namespace Vantor
