#pragma once

#include <string>

#include "core/vantor.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

// The state of a simulation's fighters as text, which must be the same on the server and its
// clients.

std::string DescribeState(const Entity& character);
/// All players' heroes in the current simulation, in the same order on all peers. Includes the
/// positions of living, active heroes.
std::string DescribeHeroes();

}  // namespace Vantor
