#pragma once

#include <cstddef>
#include <cstdint>

namespace Pellix {

/// Counts what this thread allocates with `new`, in programs that link it.
class AllocationCounter {
 public:
  AllocationCounter();
  /// Since construction.
  int64_t GetCount() const;
  /// Asked for since construction, whether freed again or not.
  size_t GetBytes() const;

 private:
  int64_t start_;
  size_t start_bytes_;
};

}  // namespace Pellix
