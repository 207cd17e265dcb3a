#pragma once

#include <cstdint>

namespace Pellix {

/// Grows whenever a content database is created or patched, so that caches of content can tell
/// whether they are still valid. May be called on any thread.
uint64_t GetContentRevision();

}  // namespace Pellix
