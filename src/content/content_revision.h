#pragma once

#include <cstdint>

namespace Pellix {

/// Grows whenever a content database of the process is made or patched. Who remembers something of
/// one sees by that whether it still holds. For any thread.
uint64_t GetContentRevision();

}  // namespace Pellix
