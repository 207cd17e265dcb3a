#pragma once

#include <cstdint>

namespace Pellix::inline Platform {

/// This process's use of the machine's memory.
class Memory {
 public:
  /// The proportional set size in bytes, at most 2^31 - 1. Slow: the kernel walks all pages.
  static int32_t GetPssSlow();
  /// Bytes that are allocated now.
  static int64_t GetHeapBytes();
  /// Makes the process abort when its memory is used up, since code that goes on after a
  /// `std::bad_alloc` would meet half-made objects everywhere. One huge request still throws.
  static void AbortWhenUsedUp();
};

}  // namespace Pellix::inline Platform
