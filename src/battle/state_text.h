#pragma once

#include <string>

#include "core/vantor.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

// What a simulation knows of its fighters, as text: that of a server is to agree with those of its
// devices.

std::string DescribeState(const Entity& character);
/// Of all players' heroes in the current simulation, with their places, in an order that all share.
std::string DescribeHeroes();

}  // namespace Vantor
