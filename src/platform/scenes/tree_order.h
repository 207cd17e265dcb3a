#pragma once

#include <cstdint>

namespace Pellix::inline Platform {

/// Changes whenever an object gets another parent or moves among its siblings. While the version
/// stays the same, `OnObjectChanged` doesn't mean a change of the tree's order.
uint32_t GetTreeOrderVersion();

}  // namespace Pellix::inline Platform
