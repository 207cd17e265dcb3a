#pragma once

#include <optional>

#include "combat/melee/melee_constants.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

/// Where an attacker lands beside his target: ahead of one who runs, and on the ways that lead to
/// one who stands. Of these the nearest counts whose arc nothing is in the way of; characters never
/// are. Both need a location.
std::optional<Vector3> FindMeleeLanding(const Entity& attacker, const Entity& target,
                                        const MeleeConstants& constants);

}  // namespace Vantor
