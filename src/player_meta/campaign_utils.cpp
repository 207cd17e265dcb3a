/*
 * Answers questions about the campaign by joining rows of the content's sheets with the player's
 * progress. `CreateAdventureData` gathers a story's missions from `StoryMissions` into an
 * `AdventureModel`, grouped by number and then difficulty. Star sums and unlock checks work on
 * that model instead of scanning the sheet again. Whether a model has missions is settled when it
 * is built, so one built while its story was locked must be built again after the unlock.
 */
#include "player_meta/campaign_utils.h"

#include "content/configs/pref_constants.h"
#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/missions_sheets.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "core/utils/string_utils.h"
#include "core/vantor.h"
#include "platform/system/preferences.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"

namespace Vantor::CampaignUtils {
namespace {

using TarvoShared::AdventureModel;
using MissionColumns = StoryMissionsColumnId;

const ContentDatabase& GetContent() { return Service::GetContentDatabase(); }

const Row& GetMission(std::string_view uid) {
  return GetContent().GetRow(SheetId::StoryMissions, uid);
}

// Walks the rows in the sheet's order and stops at the first match, so that order decides between
// several.
std::string_view FindFirst(SheetId sheet, auto&& is_wanted) {
  for (const Row& row : GetContent().GetRows(sheet)) {
    if (is_wanted(row)) return row.GetUid();
  }
  return "";
}

/// The sum over all missions but canon ones, whose stars don't count.
int32_t Sum(const AdventureModel& adventure, auto&& get_stars) {
  int32_t sum = 0;
  // Unset for a locked story, which therefore counts 0 stars.
  if (!adventure.Missions) return sum;
  for (const auto& [number, variants] : *adventure.Missions) {
    for (const auto& [difficulty, uid] : variants) {
      // Each variant counts by itself: a mission with two difficulties and a canon one adds two
      // amounts.
      if (difficulty != MissionDifficulty::Canon) sum += get_stars(uid);
    }
  }
  return sum;
}

}  // namespace

std::string GetMapIdForMission(std::string_view mission_uid) {
  // A forced map applies to every mission, even one with a map of its own.
  if (std::string forced = GetOverrideMapIdPref(); !forced.empty()) return forced;
  const std::string_view own = GetMapId(mission_uid);
  // The default map is searched only if the mission names none. The result is a copy, since a
  // forced id has no content row to point into.
  return std::string(own.empty() ? GetMapIdFromTag(DEFAULT_MAP_TAG) : own);
}

std::string GetOverrideMapIdPref() { return Preferences::GetText(PrefConstants::PREF_MAP); }

std::string_view GetMapId(std::string_view mission_uid) {
  return GetMission(mission_uid).GetString(MissionColumns::MapId, "");
}

std::string_view GetMapIdFromTag(std::string_view tag) {
  return FindFirst(SheetId::Maps, [&](const Row& map) {
    return map.GetString(MapsColumnId::DefaultMapTag) == tag;
  });
}

std::string_view GetMapAssetFromMapId(std::string_view map_id) {
  return GetContent().GetString(map_id, MapsColumnId::AssetName, "");
}

std::string_view GetMapAssetFromMission(std::string_view mission_uid) {
  // Ignores the forced map and the default, unlike `GetMapIdForMission`. A mission without a map
  // passes an empty id on, which is looked up like any other.
  return GetMapAssetFromMapId(GetMapId(mission_uid));
}

MissionDifficulty GetMissionDifficulty(std::string_view mission_uid) {
  const std::string_view name = GetMission(mission_uid).GetString(MissionColumns::Difficulty, "");
  if (const auto difficulty = EnumTable<MissionDifficulty>::Find(name)) return *difficulty;
  Debug::LogErrorFormat("StoryMissions: {0} has an unknown Difficulty: {1}", mission_uid, name);
  // `AddMissionToAdventure` then files the mission among its story's normal ones.
  return MissionDifficulty::Normal;
}

std::string GetMissionTitle(std::string_view mission_uid) {
  const std::string_view id = GetMission(mission_uid).GetString(MissionColumns::TitleId, "");
  if (!id.empty()) return Service::GetLang().Get(id);
  Debug::LogWarningFormat("No title key for mission {0}", mission_uid);
  return "";
}

int32_t GetMissionLevel(std::string_view mission_uid) {
  // Takes two steps: `NpcLevel` holds the uid of a row in the character level table, and that
  // row's `Level` is the number. If the lookup finds none, the level is `DEFAULT_MISSION_LEVEL`.
  return GetContent().GetInt(GetMission(mission_uid).GetString(MissionColumns::NpcLevel, ""),
                             CharacterLevelTableColumnId::Level, DEFAULT_MISSION_LEVEL);
}

bool HasMissionBeenCompleted(std::string_view mission_uid) {
  // A single star is enough.
  return PlayerMetaUtils::GetMissionStars(mission_uid) > 0;
}

std::span<const std::string_view> GetTagRestrictionsForMission(std::string_view mission_uid) {
  if (HasMissionBeenCompleted(mission_uid)) return {};
  return GetMission(mission_uid).GetStringArray(MissionColumns::MissionCharacterTags);
}

bool IsMissionLastInAdventure(std::string_view mission_uid) {
  const Row& mission = GetMission(mission_uid);
  const int32_t story = mission.GetInt(MissionColumns::Story);
  // 0 marks a mission outside the stories. Without this check, all such missions would be compared
  // as if they shared one.
  if (story == 0) return false;
  const Row* last = nullptr;
  // Below 0, so that a mission with the number 0 can be found too.
  int32_t last_number = -1;
  for (const Row& other : GetContent().GetRows(SheetId::StoryMissions)) {
    const int32_t number = other.GetInt(MissionColumns::MissionNumber);
    // Of several missions with the same highest number, the first row wins. Difficulties are
    // compared as the sheet's text, so an unknown one isn't taken for `Normal` here.
    if (number > last_number && other.GetInt(MissionColumns::Story) == story &&
        other.GetString(MissionColumns::Difficulty) ==
            mission.GetString(MissionColumns::Difficulty)) {
      last = &other;
      last_number = number;
    }
  }
  // Compares addresses, which relies on `GetRow` and `GetRows` giving references to the same row
  // objects.
  return last == &mission;
}

std::map<int32_t, AdventureModel> LoadAdventureDetails() {
  std::map<int32_t, AdventureModel> adventures;
  for (const Row& story : GetContent().GetRows(SheetId::Stories)) {
    const int32_t number = story.GetInt(StoriesColumnId::OrderNumber);
    // The mission number 0 is a filler, as only the `Adventure` is kept. `emplace` leaves the map
    // unchanged if the number is taken, which would silently lose the second story.
    if (!adventures.emplace(number, CreateAdventureData(number, story.GetUid(), 0).Adventure)
             .second) {
      throw ArgumentException(Format("Two stories have the number {0}", number));
    }
  }
  return adventures;
}

void AddMissionToAdventure(std::string_view mission_uid, AdventureModel& adventure) {
  // A locked story stays without missions, so callers can add them without checking first.
  if (!adventure.Missions) return;
  adventure.AddMission(mission_uid, GetMission(mission_uid).GetInt(MissionColumns::MissionNumber),
                       GetMissionDifficulty(mission_uid));
}

AdventureData CreateAdventureData(int32_t story_number, std::string_view story_uid,
                                  int32_t mission_number) {
  AdventureModel adventure{.Uid = std::string(story_uid), .Level = story_number};
  // Must come before the loop, since `AddMissionToAdventure` skips a model whose `Missions` is
  // unset. An unlocked story without missions thus has an empty collection, not an unset one.
  if (PlayerMetaUtils::IsAdventureUnlocked(story_uid)) adventure.Missions.emplace();
  for (const Row& mission : GetContent().GetRows(SheetId::StoryMissions)) {
    // Missions refer to their story by its order number, not its uid. A `story_number` that
    // doesn't belong to `story_uid` would mix two stories.
    if (mission.GetInt(MissionColumns::Story) == story_number) {
      AddMissionToAdventure(mission.GetUid(), adventure);
    }
  }
  return {std::move(adventure), mission_number};
}

std::optional<AdventureData> CreateAdventureDataForMission(std::string_view mission_uid) {
  const Row& mission = GetMission(mission_uid);
  const int32_t number = mission.GetInt(MissionColumns::Story);
  const std::string_view story = GetStoryUidFromNumber(number);
  // Also the case for a mission whose story number is 0, unless a story has that order number.
  if (story.empty()) {
    Debug::LogErrorFormat("No story found for mission {0}", mission_uid);
    return std::nullopt;
  }
  return CreateAdventureData(number, story, mission.GetInt(MissionColumns::MissionNumber));
}

std::optional<AdventureData> CreateAdventureDataForNextStory(std::string_view mission_uid) {
  // Only the very next number is tried. If story 3 is followed by story 5, a mission of story 3
  // looks for 4, finds none and stays in story 3.
  const int32_t number = GetMission(mission_uid).GetInt(MissionColumns::Story) + 1;
  const std::string_view story = GetStoryUidFromNumber(number);
  // This can still give none, if the mission's own story is missing as well.
  if (story.empty()) return CreateAdventureDataForMission(mission_uid);
  // Doesn't check the lock: a next story that is still locked is returned without missions.
  return CreateAdventureData(number, story, 1);
}

std::string_view GetStoryUidFromNumber(int32_t story_number) {
  return FindFirst(SheetId::Stories, [&](const Row& story) {
    return story.GetInt(StoriesColumnId::OrderNumber) == story_number;
  });
}

std::string_view GetMissionUid(const AdventureModel& adventure, int32_t number,
                               MissionDifficulty difficulty) {
  if (!adventure.Missions) return "";
  for (const auto& [its_number, variants] : *adventure.Missions) {
    // A mission that lacks this difficulty is passed over, so the result is empty, not another
    // variant.
    if (its_number == number && variants.contains(difficulty)) return variants.at(difficulty);
  }
  return "";
}

bool IsMissionUnlocked(const AdventureModel& adventure, int32_t number,
                       MissionDifficulty difficulty) {
  const std::string_view uid = GetMissionUid(adventure, number, difficulty);
  // A locked story or a missing variant gives an empty uid, and the account isn't asked about it.
  return !uid.empty() && PlayerMetaUtils::IsMissionUnlocked(uid);
}

// Reads the account on each call, so stars won after the model was built are included.
int32_t GetStarsEarned(const AdventureModel& adventure) {
  return Sum(adventure,
             [](const std::string& uid) { return PlayerMetaUtils::GetMissionStars(uid); });
}

int32_t GetTotalStarsPossible(const AdventureModel& adventure) {
  // Read once, as every mission offers the same number. With 3 stars and four missions in two
  // difficulties each, canon aside, the total is 24.
  const int32_t stars = TarvoShared::ConstantUtils::Get(
      GetContent(), TarvoShared::GameConstants::MISSION_STARS_AVAILABLE);
  return Sum(adventure, [&](const std::string&) { return stars; });
}

}  // namespace Vantor::CampaignUtils
