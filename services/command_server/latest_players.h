#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

namespace Vantor {

/// The two players whose games have sent the latest commands: enough to know whether a player is
/// alone.
class LatestPlayers {
 public:
  /// Open games send something at least every 15 minutes. `now`: milliseconds.
  void Note(std::string_view player, int64_t now) {
    if (last_.Id != player) before_ = std::exchange(last_, {std::string(player)});
    last_.Time = now;
  }
  /// Time of another player's last command; 0 if there was none.
  int64_t GetTimeOfOthers(std::string_view player) const {
    return last_.Id == player ? before_.Time : last_.Time;
  }

 private:
  struct Visit {
    std::string Id = {};
    int64_t Time = 0;
  };

  Visit last_;
  Visit before_;
};

}  // namespace Vantor
