#pragma once

#include <cstdint>

namespace Vantor {

/// A hash of the current simulation's complete state: its random generators, the members of its
/// systems, its map, and every entity that these refer to. To be called between steps; allocates
/// memory.
uint64_t HashSimState();

}  // namespace Vantor
