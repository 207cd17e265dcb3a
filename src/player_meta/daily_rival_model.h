#pragma once

#include <cstdint>
#include <string>
#include <utility>

namespace Vantor {

/// The daily rival, as last described by the backend.
struct DailyRivalModel {
  void SetOpponentInfo(std::string name, std::string avatar, int32_t level, int32_t wins) {
    *this = {true, std::move(name), std::move(avatar), level, wins};
  }
  void Reset() { *this = {}; }

  bool IsOpponentInfoSet = false;
  std::string OpponentName = {};
  std::string OpponentAvatarUid = {};
  int32_t OpponentLevel = 0;
  int32_t OpponentWins = 0;
};

}  // namespace Vantor
