#pragma once

#include <cstdint>

namespace Pellix {

/// Counts what this thread allocates with `new`, in programs that link it.
class AllocationCounter {
 public:
  AllocationCounter();
  /// Since construction.
  int64_t GetCount() const;

 private:
  int64_t start_;
};

}  // namespace Pellix
