#pragma once

#include <cstdint>

#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

struct MissionResult {
  static bool IsVictory(int32_t stars) { return stars > 0; }

  /// The most that were earned; 0 while the mission is only lost.
  int32_t Stars = 0;
  /// When `Stars` rose last.
  int64_t Time = 0;
  /// 0 for never.
  int64_t LastSimTime = 0;
  /// The mission's bonus is paid once.
  bool HasCompletedRivalry = false;

  JSON_RECORD(Stars, Time, LastSimTime, HasCompletedRivalry);
};

struct Campaign {
  RecordMap<MissionResult> MissionResults;  // By mission.

  JSON_RECORD(MissionResults);
};

}  // namespace Vantor::TarvoShared
