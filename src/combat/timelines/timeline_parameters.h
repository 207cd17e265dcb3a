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

/// Parameters that the starter of a timeline passes to its actions.
struct TimelineParameters {
  /// Rolls the damage of shots. Shared, since they may outlive its owner.
  std::shared_ptr<SimRand> DamageRng = {};
  /// From 0 to 1.
  std::optional<float> ChargePct = {};

  // Replace the shooter's aim. An empty handle means no target.
  std::optional<EntityHandle> Target = {};
  std::optional<Vector3> HitOffset = {};

  /// Where shots at a place go, and effects at a place show.
  std::optional<Vector3> Location = {};
};

}  // namespace Vantor
