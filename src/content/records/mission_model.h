#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Vantor {

struct MissionObjectiveModel {
  std::string ObjectiveName;
  /// The id of a text that a defeat shows. Its placeholders are the current and the target value.
  std::string ObjectiveDescription;
  int32_t TargetValue = 0;  // The objective is complete once this is reached.
  int32_t CurrentValue = 0;
};

/// A mission of a battle. It is shared, not copied, since the script that builds it continues to
/// fill it in.
struct MissionModel {
  std::string MissionName;
  std::string MissionDescription;  // The id of a text.
  bool IsPrimaryMission = false;
  std::vector<std::shared_ptr<MissionObjectiveModel>> Objectives;
  std::vector<std::string> RewardIds;
};

}  // namespace Vantor
