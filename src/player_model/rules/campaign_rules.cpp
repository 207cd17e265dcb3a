/*
 * Decides which missions, adventures and simulations are open to a player, and settles a mission
 * when it ends. Access depends on the content, the clock and the results kept in the campaign.
 * `FinishMission` and `SimulateMission` share one path: `ResolveRewards` checks and draws the loot
 * without touching the account, the campaign's record is updated, and `ProcessMissionRewards` then
 * pays. That order matters, because an exception halfway through the payout would leave the
 * account partly changed.
 */
#include "player_model/rules/campaign_rules.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/schema/missions_sheets.h"
#include "platform/text/format.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/shared_context.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/character_rules.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/loot_rules.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/rest_rules.h"
#include "player_model/rules/team_rules.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

using Missions = StoryMissionsColumnId;
using Pellix::Format;
using Pellix::Row;

// Turns both a blank and an unknown uid into an exception, so callers can use the row without
// checking it. `kind` only appears in the messages.
static const Row& GetRow(SheetId sheet, std::string_view kind, std::string_view uid) {
  if (uid.empty()) {
    throw FatalException(GameStatus::InvalidArgument, Format("Blank {0}Uid.", kind));
  }
  const Row& row = GetContent().GetRow(sheet, uid);
  if (!row.Exists()) {
    throw FatalException(GameStatus::MetaNotFound, Format("Could not find {0} {1}", kind, uid));
  }
  return row;
}
static const Row& GetMissionRow(std::string_view mission) {
  return GetRow(SheetId::StoryMissions, "mission", mission);
}

static bool IsCanon(const Row& mission) {
  return mission.GetString(Missions::Difficulty) ==
         ConstantUtils::Get(GameConstants::MISSION_DIFFICULTY_CANON);
}

/// Null for a mission that was never played.
static const MissionResult* FindResult(const Campaign& campaign, std::string_view mission) {
  const auto* found = campaign.MissionResults.Find(mission);
  return found ? found->get() : nullptr;
}

int32_t GetStarsFor(const Campaign& campaign, std::string_view mission) {
  const MissionResult* result = FindResult(campaign, mission);
  return result ? result->Stars : 0;
}

bool HasMissionBeenCompleted(const Campaign& campaign, std::string_view mission) {
  return MissionResult::IsVictory(GetStarsFor(campaign, mission));
}

bool IsMissionUnlocked(const Campaign& campaign, std::string_view mission) {
  const Row& row = GetMissionRow(mission);
  // The two arrays run in parallel: the star count at position i belongs to the mission at
  // position i. If the content lists no star counts, one star per mission is enough.
  const auto missions = row.GetStringArray(Missions::MissionDependencies);
  const auto stars = row.GetIntArray(Missions::MissionStarDependencies);
  if (!missions.empty() && !stars.empty() && stars.size() != missions.size()) {
    throw FatalException(GameStatus::MetaInconsistent,
                         Format("Mission has inconsistent requirement lengths {0}", mission));
  }
  for (size_t i = 0; i < missions.size(); i++) {
    const MissionResult* result = FindResult(campaign, missions[i]);
    // Missions {a, b} with stars {3, 1} stay locked while a has 2 stars. A mission without a
    // result never meets its requirement, even one of 0 stars.
    if (!result || result->Stars < (stars.empty() ? 1 : stars[i])) return false;
  }
  return true;
}

bool IsAdventureUnlocked(const Campaign& campaign, std::string_view story) {
  const Row& row = GetRow(SheetId::Stories, "adventure", story);
  if (row.GetBool(StoriesColumnId::ForceUnlocked)) return true;
  // Adds up the stars of all adventures, not just of `story`; canon missions don't count.
  int32_t stars = 0;
  for (const auto& [mission, result] : campaign.MissionResults) {
    if (IsCanon(GetContent().GetRow(SheetId::StoryMissions, mission))) continue;
    stars = Portway::SharedUtils::AddSaturated(stars, result->Stars);
  }
  return stars >= row.GetInt(StoriesColumnId::StarsToUnlock);
}

bool IsMissionPowerRequirementMet(const Campaign& campaign, std::string_view mission,
                                  int32_t total_power) {
  return IsMissionUnlocked(campaign, mission) &&
         total_power >= GetMissionRow(mission).GetInt(Missions::SuggestedPower);
}

bool IsMissionRivalryComplete(const Campaign& campaign, std::string_view mission) {
  const MissionResult* result = FindResult(campaign, mission);
  return IsMissionUnlocked(campaign, mission) && result && result->HasCompletedRivalry;
}

bool IsMissionHardMode(std::string_view mission) {
  return GetContent().GetString(mission, Missions::Difficulty) ==
         ConstantUtils::Get(GameConstants::MISSION_DIFFICULTY_HARD);
}

bool AreAllHardModeMissionsCompleteForStoryId(const Campaign& campaign, int32_t story) {
  const auto missions = GetAllMissionIdsForStoryIdAndDifficulty(
      story, ConstantUtils::Get(GameConstants::MISSION_DIFFICULTY_HARD));
  // Also true for an adventure without hard missions. `CompleteMission` avoids that case by asking
  // only after a win in a hard mission of the same adventure.
  return std::all_of(missions.begin(), missions.end(), [&](std::string_view mission) {
    return HasMissionBeenCompleted(campaign, mission);
  });
}

std::vector<std::string_view> GetAllMissionIdsForStoryIdAndDifficulty(int32_t story,
                                                                      std::string_view difficulty) {
  std::vector<std::string_view> missions;
  for (const Row& row : GetContent().GetRows(SheetId::StoryMissions)) {
    if (row.GetInt(Missions::Story) == story && row.GetString(Missions::Difficulty) == difficulty) {
      missions.push_back(row.GetUid());
    }
  }
  return missions;
}

bool IsSimulationAvailable(std::string_view mission) { return !IsCanon(GetMissionRow(mission)); }

bool IsSimulationUnlocked(const Campaign& campaign, std::string_view mission) {
  return IsSimulationAvailable(mission) && IsMissionUnlocked(campaign, mission) &&
         GetStarsFor(campaign, mission) >=
             ConstantUtils::Get(GameConstants::MISSION_STARS_NEEDED_TO_SIM);
}

bool IsSimulationPlayableToday(const PlayerModel& player, std::string_view mission) {
  const MissionResult* result = FindResult(*player.Campaign, mission);
  // Compares with the start of the player's own calendar day, not with 24 hours ago: after a
  // simulation at 23:50, the next is possible from midnight.
  return result && result->LastSimTime <
                       DateTimeUtils::GetDateAtBeginningOfDay(GetNow(), player.TimeZoneOffset);
}

// The end of a mission. Whatever can fail is done before the account changes.

namespace {

// What `ResolveRewards` settled for `ProcessMissionRewards` to pay. `ByCharacter` has one entry
// for each member of `Team`, at the same index, and an empty entry means no loot.
struct MissionRewards {
  bool IsVictory = false;
  /// A copy, since listeners may select another team while rewards are granted.
  RecordList<CharacterData> Team;
  /// In the team's order. Tired characters get nothing, except in canon missions.
  std::vector<LootItems> ByCharacter;
  LootItems RivalBonus;
};

}  // namespace

// Validates the XP and each item before returning, so a bad amount in the content is refused while
// nothing has been recorded yet.
static MissionRewards ResolveRewards(const PlayerModel& player, const Row& mission, int32_t stars,
                                     bool pays_rival_bonus) {
  ValidateRest(player);
  MissionRewards rewards;
  rewards.IsVictory = MissionResult::IsVictory(stars);
  rewards.Team = GetCharacterSelection(player);
  // Done before the return for a defeat, because the payout reads an entry for each character
  // either way.
  rewards.ByCharacter.resize(rewards.Team.size());
  if (!rewards.IsVictory) return rewards;

  ValidateAmount(mission.GetInt(Missions::XpReward));
  SharedRandom random = RewardUtils::GetLootRandom();
  const auto resolve = [&](Pellix::Column uid, Pellix::Column quantity) {
    const std::string_view reward = mission.GetString(uid, "");
    if (reward.empty()) return LootItems();
    LootItems loot = RewardUtils::ResolveLootItems(reward, mission.GetInt(quantity), random);
    ValidateRewards(loot);
    return loot;
  };
  for (size_t i = 0; i < rewards.Team.size(); i++) {
    // Has to be read here, since the payout later resets the eligibility.
    if (!IsCharacterRewardEligible(*rewards.Team[i]) && !IsCanon(mission)) continue;
    rewards.ByCharacter[i] = resolve(Missions::Rewards, Missions::RewardQuantity);
  }
  if (pays_rival_bonus) {
    rewards.RivalBonus = resolve(Missions::RivalRewards, Missions::RivalRewardQuantity);
  }
  return rewards;
}

// Each update starts with the level and XP from before the payout and gets its final values once
// the mission's XP is added, so the two show the character's progress. `team` and `updates` share
// their indexes, which the second loop relies on.
static MissionEndResult ProcessMissionRewards(PlayerModel& player, const Row& mission,
                                              const MissionRewards& rewards) {
  const bool is_victory = rewards.IsVictory;
  const RecordList<CharacterData>& team = rewards.Team;
  MissionEndResult result;
  result.MissionUid = mission.GetUid();
  auto& updates = result.CharacterUpdates.emplace();
  for (size_t i = 0; i < team.size(); i++) {
    const auto update = std::make_shared<MissionEndCharacterUpdates>();
    update->CharacterUid = team[i]->Uid;
    update->FromLevel = update->ToLevel = team[i]->Level;
    update->FromXp = update->ToXp = team[i]->Xp;
    if (!is_victory) update->RewardUidEarned = "";
    Redeem(player, rewards.ByCharacter[i]);
    if (!rewards.ByCharacter[i].empty()) {
      // All items are redeemed, but the update has room for one, so it reports the last.
      update->RewardUidEarned = rewards.ByCharacter[i].back().Uid;
      update->RewardAmountEarned = rewards.ByCharacter[i].back().Quantity;
    }
    updates.push_back(update);
  }
  Redeem(player, rewards.RivalBonus);
  if (!rewards.RivalBonus.empty()) {
    result.RivalBonusUidEarned = rewards.RivalBonus.back().Uid;
    result.RivalBonusAmountEarned = rewards.RivalBonus.back().Quantity;
  }

  // Halved by a win and raised by one with a loss: 5 becomes 2 after a win and 6 after a loss.
  player.CharLevelBonus = is_victory ? player.CharLevelBonus / 2
                                     : Portway::SharedUtils::AddSaturated(player.CharLevelBonus, 1);
  // A canon mission provides its own hero, so none of the player's characters has fought.
  if (!IsCanon(mission)) ResetRewardEligibilityAndAddXp(player);
  if (!is_victory) return result;
  const int32_t xp = mission.GetInt(Missions::XpReward);
  for (size_t i = 0; i < team.size(); i++) {
    MissionEndCharacterUpdates& update = *updates[i];
    AddXpToCharacter(player, View(team[i]->Uid), xp);
    // Read after the XP is added, so a level-up shows as a difference from `FromLevel`.
    update.ToLevel = team[i]->Level;
    update.ToXp = team[i]->Xp;
    update.TotalXpEarned = xp;
  }
  return result;
}

static void ValidateStars(int32_t stars) {
  if (stars >= 0 && stars <= ConstantUtils::Get(GameConstants::MISSION_STARS_AVAILABLE)) return;
  throw FatalException(GameStatus::InvalidArgument, Format("Incorrect number of stars {0}", stars));
}

// Records the best result of a mission and counts the tasks it fulfils; returns whether this was
// the first win. It grants no loot or XP, which `FinishMission` does afterwards.
bool CompleteMission(PlayerModel& player, std::string_view mission, int32_t stars,
                     bool has_completed_rivalry) {
  if (!IsMissionUnlocked(*player.Campaign, mission)) {
    throw ModelException(GameStatus::IneligibleForMission,
                         Format("Player doesn't qualify for mission {0}", mission));
  }
  ValidateStars(stars);

  auto& results = player.Campaign->MissionResults;
  if (!results.ContainsKey(mission)) results.Add(mission, std::make_shared<MissionResult>());
  MissionResult& result = *results.Get(mission);
  const int32_t previous = result.Stars;
  // Only a better result replaces the old stars and their time: 2 stars after 3 change nothing.
  if (previous < stars) {
    result.Stars = stars;
    result.Time = GetNow();
  }
  if (has_completed_rivalry && stars > 0) result.HasCompletedRivalry = true;

  const Row& row = GetMissionRow(mission);
  const int32_t story = row.GetInt(Missions::Story);
  // Counts when the mission first gets to three stars: from 2 to 3, but not from 3 to 3.
  if (stars > 2 && previous < 3) {
    TrackOperation(player, OperationTypes::THREE_STAR_MISSION,
                   Format("{0}:{1}", story, row.GetString(Missions::Difficulty, "")));
  }
  const bool is_first_win = stars > 0 && previous == 0;
  // Relies on the new stars being stored above, so that the mission just won is among the
  // completed ones. Asking only at a first win keeps replays from counting the task again.
  if (is_first_win && IsMissionHardMode(mission) &&
      AreAllHardModeMissionsCompleteForStoryId(*player.Campaign, story)) {
    TrackOperation(player, OperationTypes::WIN_PVE_HARD_ADVENTURE);
  }
  return is_first_win;
}

MissionEndResult FinishMission(PlayerModel& player, std::string_view mission,
                               const BattleResult& battle) {
  if (View(battle.MissionUid) != mission) {
    throw FatalException(GameStatus::InvalidArgument,
                         Format("Invalid mission arguments {0}", mission));
  }
  const int32_t power = ComputeTotalPowerFromSelection(player);
  if (!IsMissionPowerRequirementMet(*player.Campaign, mission, power)) {
    throw FatalException(
        GameStatus::MissionPowerLevelTooLow,
        Format("Player doesn't have enough power for mission {0} with power {1}", mission, power));
  }
  ValidateStars(battle.Stars);
  const Row& row = GetMissionRow(mission);
  // Must be read before `CompleteMission`, which may set the flag it looks at.
  const bool had_rivalry = IsMissionRivalryComplete(*player.Campaign, mission);
  const std::string_view recommended = row.GetString(Missions::RecommendedCharacterId, "");
  // The bonus is paid once per mission. After a defeat this can be true, but neither
  // `ResolveRewards` nor `CompleteMission` acts on it then, so the bonus can still be won later.
  const bool pays_rival_bonus =
      !had_rivalry && !recommended.empty() && Contains(player.CharSelection, recommended);
  const MissionRewards rewards = ResolveRewards(player, row, battle.Stars, pays_rival_bonus);

  const bool is_first_win =
      CompleteMission(player, mission, battle.Stars, had_rivalry || pays_rival_bonus);
  TrackOperation(player, OperationTypes::PLAY_PVE_MISSION);
  if (rewards.IsVictory) TrackOperation(player, OperationTypes::WIN_PVE_MISSION);
  MissionEndResult result = ProcessMissionRewards(player, row, rewards);
  result.IsFirstTimeCompleted = is_first_win;
  return result;
}

// Pays a mission as if it had been won with all stars, without a battle. It leaves the recorded
// stars alone, and counts as a win but not as a played mission.
MissionEndResult SimulateMission(PlayerModel& player, std::string_view mission) {
  if (!IsSimulationUnlocked(*player.Campaign, mission)) {
    throw ModelException(GameStatus::IneligibleForMission,
                         Format("Simulation is not unlocked for {0}", mission));
  }
  if (!IsSimulationPlayableToday(player, mission)) {
    throw ModelException(GameStatus::MissionSimulateOnCooldown,
                         Format("Cannot sim more than once per day {0}", mission));
  }
  const Row& row = GetMissionRow(mission);
  const MissionRewards rewards =
      ResolveRewards(player, row, ConstantUtils::Get(GameConstants::MISSION_STARS_AVAILABLE),
                     /*pays_rival_bonus=*/false);
  // The lookup finds a record, because `IsSimulationPlayableToday` has required one. Setting the
  // time after the rewards are resolved keeps a refusal from using up the day's simulation.
  player.Campaign->MissionResults.Get(mission)->LastSimTime = GetNow();
  TrackOperation(player, OperationTypes::WIN_PVE_MISSION);
  return ProcessMissionRewards(player, row, rewards);
}

}  // namespace Vantor::TarvoShared
