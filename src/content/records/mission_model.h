#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Vantor {

struct MissionObjectiveModel {
  std::string ObjectiveName;
  /// The id of a text for the defeat screen. Placeholders: the current and the target value.
  std::string ObjectiveDescription;
  int32_t TargetValue = 0;  // The goal for `CurrentValue`.
  int32_t CurrentValue = 0;
};

/// A mission of a battle. It is shared, not copied, since the script that builds it continues to
/// update it.
struct MissionModel {
  std::string MissionName;
  std::string MissionDescription;  // The id of a text.
  bool IsPrimaryMission = false;
  std::vector<std::shared_ptr<MissionObjectiveModel>> Objectives;
  std::vector<std::string> RewardIds;
};

}  // namespace Vantor
