#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "player_model/rules/date_time_utils.h"

namespace Vantor {

/// Limits how often each player, or each address, can do something within an hour. What was counted
/// stays counted if the backend refuses the command.
class HourlyCounts {
 public:
  /// Counts an action of a player or an address. Returns false if this exceeds the hourly limit.
  /// All counts are reset together, an hour after the last reset. `who`: the player or address.
  /// `most`: the limit. `now`: milliseconds. `amount`: how much the action counts.
  [[nodiscard]] bool TryCount(const std::string& who, int64_t most, int64_t now,
                              int64_t amount = 1) {
    // `now` is less than `begin_` if the clock was set back.
    if (now < begin_ || now - begin_ >= TarvoShared::DateTimeUtils::ONE_HOUR_MS) {
      counts_.clear();
      begin_ = now;
    }
    return (counts_[who] += amount) <= most;
  }

 private:
  std::map<std::string, int64_t> counts_;
  int64_t begin_ = 0;
};

}  // namespace Vantor
