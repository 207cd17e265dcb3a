#pragma once

#include <string_view>

#include "combat/timelines/timeline_parameters.h"

namespace Vantor {

/// Sets the parameter of a row of the sheet `ActionAnimation` on the entity's animator.
class ActionAnimation {
 public:
  static void Trigger(Entity& entity, std::string_view action_id, const TimelineParameters& = {});
};

/// Plays the sound of a row of the sheet `ActionAudio` where the entity is.
class ActionAudio {
 public:
  static void Trigger(Entity& entity, std::string_view action_id, const TimelineParameters& = {});
};

/// Shows, attaches or detaches the effect of a row of the sheet `ActionVFX`.
class ActionVFX {
 public:
  static void Trigger(Entity& entity, std::string_view action_id,
                      const TimelineParameters& parameters = {});
  /// The asset's name, which may depend on the battle's map.
  static std::string_view GetVfxId(std::string_view action_id);
};

}  // namespace Vantor
