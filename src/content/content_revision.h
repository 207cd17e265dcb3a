#pragma once

#include <cstdint>

namespace Pellix {

/// Grows whenever a content database of the process is created or patched. So caches of its values
/// know whether they are still valid. May be called on any thread.
uint64_t GetContentRevision();

}  // namespace Pellix
