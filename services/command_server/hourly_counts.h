#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "player_model/rules/date_time_utils.h"

namespace Vantor {

/// How often each player, or each address, has done something of late.
class HourlyCounts {
 public:
  /// Counts one more event. False if there were more than `most` in the current hour, after which
  /// all counts are reset. `now`: milliseconds.
  [[nodiscard]] bool TryCount(const std::string& who, int32_t most, int64_t now) {
    // The clock may have been set back.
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
