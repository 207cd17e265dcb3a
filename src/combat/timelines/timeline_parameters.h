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

/// What the starter of a timeline tells its actions.
struct TimelineParameters {
  /// Rolls the damage of shots. Shared, since they may outlive whoever it belongs to.
  std::shared_ptr<SimRand> DamageRng = {};
  /// From 0 to 1.
  std::optional<float> ChargePct = {};

  // In place of what the shooter aims at. An empty handle means nobody.
  std::optional<EntityHandle> Target = {};
  std::optional<Vector3> HitOffset = {};

  /// Where shots at a place go, and effects at a place show.
  std::optional<Vector3> Location = {};
};

}  // namespace Vantor
