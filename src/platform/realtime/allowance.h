#pragma once

#include <algorithm>
#include <cstdint>

namespace Pellix::inline Platform {

/// How much somebody may use of what he shares with others: so much a second, and what he has
/// saved.
class Allowance {
 public:
  /// Begins with the most that can be saved.
  constexpr Allowance(int64_t per_second, int64_t most)
      : per_second_(per_second), most_(most * 1000), saved_(most_) {}

  /// Changes nothing if that is more than he has. `now`: milliseconds of any clock that only goes
  /// on.
  [[nodiscard]] bool TryUse(int64_t amount, int64_t now) {
    saved_ = std::min(saved_ + (now - last_) * per_second_, most_);
    last_ = now;
    if (amount * 1000 > saved_) return false;
    saved_ -= amount * 1000;
    return true;
  }

 private:
  int64_t per_second_;
  // In thousandths, or a small share would be lost to rounding.
  int64_t most_;
  int64_t saved_;
  int64_t last_ = 0;
};

}  // namespace Pellix::inline Platform
