#pragma once

#include <optional>

#include "combat/melee/melee_constants.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

/// Where an attacker lands beside his target: ahead of a running one, or on one of the paths to a
/// standing one. The nearest position with an unobstructed arc wins; characters don't obstruct.
/// Both need a location.
std::optional<Vector3> FindMeleeLanding(const Entity& attacker, const Entity& target,
                                        const MeleeConstants& constants);

}  // namespace Vantor
