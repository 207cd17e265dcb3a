#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "player_model/model/battle_result.h"
#include "player_model/model/player_model.h"

namespace Vantor::TarvoShared {

// Missions, and the stories that they make up. Most functions throw a `FatalException` for a
// mission or story that content lacks.

int32_t GetStarsFor(const Campaign& campaign, std::string_view mission);
bool HasMissionBeenCompleted(const Campaign& campaign, std::string_view mission);
/// Whether the missions that `mission` depends on were won with enough stars.
bool IsMissionUnlocked(const Campaign& campaign, std::string_view mission);
/// Whether the story is always open, or the player has enough stars. Stars of canon missions don't
/// count.
bool IsAdventureUnlocked(const Campaign& campaign, std::string_view story);
bool IsMissionPowerRequirementMet(const Campaign& campaign, std::string_view mission,
                                  int32_t total_power);
/// Whether the mission's rival bonus has been paid.
bool IsMissionRivalryComplete(const Campaign& campaign, std::string_view mission);

/// False also for a mission that content lacks.
bool IsMissionHardMode(std::string_view mission);
/// True for a story without hard missions.
bool AreAllHardModeMissionsCompleteForStoryId(const Campaign& campaign, int32_t story);
std::vector<std::string_view> GetAllMissionIdsForStoryIdAndDifficulty(int32_t story,
                                                                      std::string_view difficulty);

// Missions that were won with enough stars can be simulated, except for canon ones: once a day they
// give their rewards without a battle.

/// Whether the mission can ever be simulated.
bool IsSimulationAvailable(std::string_view mission);
bool IsSimulationUnlocked(const Campaign& campaign, std::string_view mission);
bool IsSimulationPlayableToday(const PlayerModel& player, std::string_view mission);

/// Records a result without granting rewards. Returns whether the mission was won for the first
/// time.
bool CompleteMission(PlayerModel& player, std::string_view mission, int32_t stars,
                     bool has_completed_rivalry);
/// Records the result, rewards the selected team and makes it tired. A canon mission has heroes of
/// its own, so nobody gets tired. A locked mission throws the error for a team that is too weak.
MissionEndResult FinishMission(PlayerModel& player, std::string_view mission,
                               const BattleResult& battle);
MissionEndResult SimulateMission(PlayerModel& player, std::string_view mission);

}  // namespace Vantor::TarvoShared
