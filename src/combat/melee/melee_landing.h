#pragma once

#include <optional>

#include "combat/melee/melee_constants.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

/// Finds a position next to the target to which the attacker can jump. Characters don't count as
/// obstacles. Both entities must have a location.
std::optional<Vector3> FindMeleeLanding(const Entity& attacker, const Entity& target,
                                        const MeleeConstants& constants);

}  // namespace Vantor
