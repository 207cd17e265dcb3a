#pragma once

#include <algorithm>
#include <cstdint>

namespace Pellix::inline Platform {

/// A token bucket: limits the use of a shared resource to a rate, plus what has been saved up.
class Allowance {
 public:
  /// `most`: how much can be saved up; a new bucket is full.
  constexpr Allowance(int64_t per_second, int64_t most)
      : per_second_(per_second), most_(most * 1000), saved_(most_) {}

  /// Uses up `amount`, or returns false if less is left. `now`: milliseconds of any steady clock.
  [[nodiscard]] bool TryUse(int64_t amount, int64_t now) {
    saved_ = std::min(saved_ + (now - last_) * per_second_, most_);
    last_ = now;
    if (amount * 1000 > saved_) return false;
    saved_ -= amount * 1000;
    return true;
  }

 private:
  int64_t per_second_;
  // In thousandths of a unit, since a low rate would be lost to rounding.
  int64_t most_;
  int64_t saved_;
  int64_t last_ = 0;
};

}  // namespace Pellix::inline Platform
