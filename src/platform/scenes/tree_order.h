#pragma once

#include <cstdint>

namespace Pellix::inline Platform {

/// Changes whenever any object gets another parent or another place among its siblings. While it
/// does not, an object that tells of a move has only moved in the world.
uint32_t GetTreeOrderVersion();

}  // namespace Pellix::inline Platform
