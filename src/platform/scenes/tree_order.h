#pragma once

#include <cstdint>

namespace Pellix::inline Platform {

/// Changes whenever any object gets another parent or another index among its siblings. As long as
/// it doesn't, a notification of a move only means a new placement in the world.
uint32_t GetTreeOrderVersion();

}  // namespace Pellix::inline Platform
