#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

namespace Vantor {

/// The two players who have sent commands most recently. Two are enough to tell for every player
/// whether anybody else is online.
class LatestPlayers {
 public:
  /// Records that the player has sent a command. `now`: milliseconds since 1970.
  void Note(std::string_view player, int64_t now) {
    if (last_.Id != player) before_ = std::exchange(last_, {std::string(player)});
    last_.Time = now;
  }
  /// The time of the last command by anybody except this player; 0 if there was none.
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
