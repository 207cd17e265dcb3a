#pragma once

#include <cstdint>

namespace Pellix::inline Platform {

/// Random numbers that needn't be reproducible, such as delays before retries. The simulations have
/// generators of their own.
class Random {
 public:
  /// From 0 to 1, both possible.
  static float GetFloat();
  /// From `low` to below `high`; `low` when the range is empty.
  static int32_t GetRange(int32_t low, int32_t high);
};

}  // namespace Pellix::inline Platform
