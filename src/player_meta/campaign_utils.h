#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "content/schema/mission_words.h"
#include "player_model/rules/adventure_model.h"

/// Queries about stories and their missions, from the content and the player's account. Returned
/// uids are empty if there is no such row and, unless noted, valid as long as the content.
namespace Vantor::CampaignUtils {

constexpr int32_t DEFAULT_MISSION_LEVEL = 1;
constexpr std::string_view DEFAULT_MAP_TAG = "campaign";

// Maps

/// The mission's map: the one forced by the preferences, or its own, or the default.
std::string GetMapIdForMission(std::string_view mission_uid);
std::string GetOverrideMapIdPref();
std::string_view GetMapId(std::string_view mission_uid);
/// The first map with this `DefaultMapTag`.
std::string_view GetMapIdFromTag(std::string_view tag);
std::string_view GetMapAssetFromMapId(std::string_view map_id);
/// The asset of the mission's own map.
std::string_view GetMapAssetFromMission(std::string_view mission_uid);

// Missions

/// `Normal`, and an error in the log, if the content's value is unknown.
MissionDifficulty GetMissionDifficulty(std::string_view mission_uid);
/// In the player's language; empty, with a warning in the log, if the mission has no title.
std::string GetMissionTitle(std::string_view mission_uid);
/// The level of the mission's enemies.
int32_t GetMissionLevel(std::string_view mission_uid);
bool HasMissionBeenCompleted(std::string_view mission_uid);
/// Heroes need one of these tags, unless they have no tags. Empty once the mission has been won.
std::span<const std::string_view> GetTagRestrictionsForMission(std::string_view mission_uid);
/// Whether the mission is the last one of its story and difficulty.
bool IsMissionLastInAdventure(std::string_view mission_uid);

// Stories. The `AdventureModel` of a locked story has no missions.

/// A story, and the number of the mission at which to open it.
struct AdventureData {
  TarvoShared::AdventureModel Adventure;
  int32_t MissionNumber;
};

/// All stories by order number. Throws if two have the same number.
std::map<int32_t, TarvoShared::AdventureModel> LoadAdventureDetails();
void AddMissionToAdventure(std::string_view mission_uid, TarvoShared::AdventureModel& adventure);
AdventureData CreateAdventureData(int32_t story_number, std::string_view story_uid,
                                  int32_t mission_number);
/// None, with an error in the log, for a mission without a story.
std::optional<AdventureData> CreateAdventureDataForMission(std::string_view mission_uid);
/// The next story at its first mission; if there is none, this story at `mission_uid`.
std::optional<AdventureData> CreateAdventureDataForNextStory(std::string_view mission_uid);
std::string_view GetStoryUidFromNumber(int32_t story_number);
/// Empty if the story has no such mission. The text lives as long as `adventure`.
std::string_view GetMissionUid(const TarvoShared::AdventureModel& adventure, int32_t number,
                               MissionDifficulty difficulty);
bool IsMissionUnlocked(const TarvoShared::AdventureModel& adventure, int32_t number,
                       MissionDifficulty difficulty);
// Without canon missions, whose stars don't count.
int32_t GetStarsEarned(const TarvoShared::AdventureModel& adventure);
int32_t GetTotalStarsPossible(const TarvoShared::AdventureModel& adventure);

}  // namespace Vantor::CampaignUtils
