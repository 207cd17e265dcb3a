#pragma once

#include <cstddef>
#include <cstdint>

namespace Pellix {

/// Counts this thread's allocations by `new`, except for over-aligned types. Linking this replaces
/// `new` and `delete`.
class AllocationCounter {
 public:
  AllocationCounter();
  /// Calls of `new` since construction.
  int64_t GetCount() const;
  /// Bytes that were requested since construction, including those freed again.
  size_t GetBytes() const;

 private:
  int64_t start_;
  size_t start_bytes_;
};

}  // namespace Pellix
