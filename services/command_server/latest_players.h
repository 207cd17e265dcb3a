#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

namespace Vantor {

/// The two players whose games were heard last: enough to tell whether anybody is alone.
class LatestPlayers {
 public:
  /// Games that stay open are heard every 15 minutes. `now`: milliseconds.
  void Note(std::string_view player, int64_t now) {
    if (last_.Id != player) before_ = std::exchange(last_, {std::string(player)});
    last_.Time = now;
  }
  /// When somebody else was heard last; 0 for nobody.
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
