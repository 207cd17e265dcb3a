#pragma once

#include <cstdint>

namespace Pellix::inline Platform {

/// Chance that nobody repeats: delays before retries, names of files. What counts in the game has
/// generators of its own.
class Random {
 public:
  /// From 0 to 1, both possible.
  static float GetFloat();
  /// From `low` to below `high`; `low` when the range is empty.
  static int32_t GetRange(int32_t low, int32_t high);
};

}  // namespace Pellix::inline Platform
