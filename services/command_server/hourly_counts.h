#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "player_model/rules/date_time_utils.h"

namespace Vantor {

/// Limits how often each player, or each address, can do something within an hour.
class HourlyCounts {
 public:
  /// Counts an event of `who`, a player or an address. Returns false if `who` has caused more than
  /// `most` events in the current hour. All counts are reset at the end of each hour. `now`:
  /// milliseconds.
  [[nodiscard]] bool TryCount(const std::string& who, int32_t most, int64_t now) {
    // `now` is less than `begin_` if the clock was set back.
    if (now < begin_ || now - begin_ >= TarvoShared::DateTimeUtils::ONE_HOUR_MS) {
      counts_.clear();
      begin_ = now;
    }
    return ++counts_[who] <= most;
  }

 private:
  std::map<std::string, int32_t> counts_;
  int64_t begin_ = 0;
};

}  // namespace Vantor
