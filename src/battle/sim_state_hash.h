#pragma once

#include <cstdint>

namespace Vantor {

/// Of all that the future of the current simulation depends on: its random numbers, the members of
/// its systems, its map, and every entity that these lead to. Between steps only; it allocates.
uint64_t HashSimState();

}  // namespace Vantor
