#pragma once

#include <cstdint>

#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

/// How far the player is with a task.
struct OperationProgress {
  OptionalText OperationUId;
  int32_t CurrentTaskProgress = 0;
  /// Only used by daily tasks, which pay once.
  bool Claimed = false;
  /// Only used by persistent tasks: how many of their goals were rewarded.
  int32_t Tier = 0;

  JSON_RECORD(OperationUId, CurrentTaskProgress, Claimed, Tier);
};

struct OperationProgressGroup {
  RecordMap<OperationProgress> OperationTaskList;  // By operation.

  JSON_RECORD(OperationTaskList);
};

/// The player's progress with the tasks of one day.
struct OperationTimedProgressGroup : OperationProgressGroup {
  int64_t ExpireTimestamp = 0;

  JSON_RECORD(AsSpelt(), ExpireTimestamp, MembersOf<OperationProgressGroup>());
};

}  // namespace Vantor::TarvoShared
