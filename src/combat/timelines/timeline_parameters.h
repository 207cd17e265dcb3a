#pragma once

#include <memory>
#include <optional>

#include "core/vantor.h"
#include "entities/entity.h"
#include "platform/math/vector.h"

namespace Pellix {
class SimRand;
}

namespace Vantor {

/// Parameters for the actions of a timeline, set by the code that starts it.
struct TimelineParameters {
  /// The random generator for the damage of shots. The pointer is shared, because shots may still
  /// use the generator after their shooter was destroyed.
  std::shared_ptr<SimRand> DamageRng = {};
  /// The charge of the weapon that fires, from 0 to 1.
  std::optional<float> ChargePct = {};

  // If set, these fields replace the entity's own target, and the point aimed at (relative to the
  // target's position). An empty handle means no target.
  std::optional<EntityHandle> Target = {};
  std::optional<Vector3> HitOffset = {};

  /// For actions that use a fixed location: the destination of a shot, or the position of an
  /// effect.
  std::optional<Vector3> Location = {};
};

}  // namespace Vantor
