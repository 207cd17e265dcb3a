#pragma once

#include <cstdint>

namespace Vantor {

/// A hash of the current simulation's state, including all entities in its systems. To be called
/// between steps; allocates memory.
uint64_t HashSimState();

}  // namespace Vantor
