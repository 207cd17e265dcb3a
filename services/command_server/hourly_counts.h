#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "player_model/rules/date_time_utils.h"

namespace Vantor {

/// Limits how often each player, or each address, can do something within an hour.
class HourlyCounts {
 public:
  /// Counts one action of a player or an address. Returns false if this exceeds the hourly limit.
  /// All counts are reset at the end of each hour. `who`: the player or address. `most`: the limit.
  /// `now`: milliseconds.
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
