#pragma once

#include <cstdint>

#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

struct MissionResult {
  static bool IsVictory(int32_t stars) { return stars > 0; }

  /// The best result so far; 0 if the mission was never won.
  int32_t Stars = 0;
  /// When `Stars` rose last.
  int64_t Time = 0;
  /// When the mission was last simulated; 0 for never.
  int64_t LastSimTime = 0;
  /// Whether the mission's rival bonus has been paid, which happens only once.
  bool HasCompletedRivalry = false;

  JSON_RECORD(Stars, Time, LastSimTime, HasCompletedRivalry);
};

struct Campaign {
  RecordMap<MissionResult> MissionResults;  // By mission.

  JSON_RECORD(MissionResults);
};

}  // namespace Vantor::TarvoShared
