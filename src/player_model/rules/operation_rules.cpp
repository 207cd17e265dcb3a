/*
 * Keeps the progress of daily and persistent operations and pays their rewards. Progress goes
 * through UpdateOperationProgress, which creates the record when needed, caps the count and sends
 * an event; a claim then checks the record against its goal and pays. Daily operations have one
 * goal and are replaced together at the end of the player's day, while persistent ones have tiers
 * that are claimed one by one. RefreshOperations ties this together: it renews an expired daily
 * list and catches up on stars and levels earned before an operation existed. Goals and rewards
 * come from the content, progress from the account.
 */
#include "player_model/rules/operation_rules.h"

#include <algorithm>
#include <vector>

#include "content/content_database.h"
#include "content/schema/live_sheets.h"
#include "core/utils/string_utils.h"
#include "platform/text/format.h"
#include "player_model/context/player_model_updated_event.h"
#include "player_model/context/shared_context.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/campaign_rules.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/resource_rules.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

using Daily = OperationsDailyColumnId;
using Persistent = OperationsPersistentColumnId;
using Pellix::Row;

// Hands out a mutable group even for a const player, because the groups are held through pointers.
// The group must exist.
static OperationProgressGroup& GetGroup(const PlayerModel& player, OperationType type) {
  return type == OperationType::DailyOperation ? *player.DailyOperations
                                               : *player.PersistentOperations;
}

/// Null if the account has no record of the operation.
static OperationProgress* FindProgress(const PlayerModel& player, OperationType type,
                                       std::string_view operation) {
  const auto* found = GetGroup(player, type).OperationTaskList.Find(operation);
  return found ? found->get() : nullptr;
}

bool IsOperationActive(OperationType type, std::string_view operation) {
  return GetContent().GetBool(
      operation, type == OperationType::DailyOperation ? Daily::IsActive : Persistent::IsActive);
}

int32_t GetOperationSortOrder(OperationType type, std::string_view operation) {
  return GetContent().GetInt(
      operation, type == OperationType::DailyOperation ? Daily::Sort : Persistent::Sort);
}

/// The goals of all tiers in rising order, all counted from the operation's start.
static std::span<const int32_t> GetTiers(std::string_view persistent_operation) {
  return GetContent().GetIntArray(persistent_operation, Persistent::TaskAmounts);
}

// The ceiling for progress. A persistent operation without tiers yields 0, which
// UpdateOperationProgress takes as a sign to leave it alone.
static int32_t GetLastGoal(OperationType type, std::string_view operation) {
  if (type == OperationType::DailyOperation) {
    return GetContent().GetInt(operation, Daily::TaskAmount);
  }
  return GetTiers(operation).empty() ? 0 : GetTiers(operation).back();
}

// The goal of the tier to be claimed next, where a missing record counts as tier 0. With the goals
// 1, 5 and 10, tier 1 gives 5, and tier 3 gives -1 because nothing is left to claim.
int32_t GetOperationProgressGoal(const PlayerModel& player, OperationType type,
                                 std::string_view operation) {
  if (type == OperationType::DailyOperation) return GetLastGoal(type, operation);
  const OperationProgress* progress = FindProgress(player, type, operation);
  const int32_t tier = progress ? progress->Tier : 0;
  const auto tiers = GetTiers(operation);
  return tier >= 0 && tier < static_cast<int32_t>(tiers.size()) ? tiers[tier] : -1;
}

// With sets_progress, the amount replaces the count, even by a lower one; otherwise it is added.
// Progress stops at the last goal and not at that of the current tier, so it can run ahead of the
// claims.
void UpdateOperationProgress(PlayerModel& player, OperationType type, std::string_view operation,
                             int32_t amount, bool sets_progress) {
  const int32_t last_goal = GetLastGoal(type, operation);
  if (last_goal < 1) return;
  if (!FindProgress(player, type, operation)) {
    GetGroup(player, type)
        .OperationTaskList.Add(operation, std::make_shared<OperationProgress>(
                                              OperationProgress{std::string(operation)}));
  }
  int32_t& progress = FindProgress(player, type, operation)->CurrentTaskProgress;
  // Once the last goal is reached, no more events are sent.
  if (progress >= last_goal) return;

  OperationUpdatedEvent event;
  event.OperationUid = operation;
  event.Type = type;
  // The delta is what was asked for, not what was counted: adding 7 to 1 with a goal of 2 reports
  // 7. The subtraction uses 64 bits, since it could overflow in 32.
  event.ProgressDelta =
      sets_progress ? Portway::SharedUtils::Saturate(int64_t{amount} - progress) : amount;
  event.ProgressGoal = GetOperationProgressGoal(player, type, operation);
  // The account is changed first, since listeners read it.
  progress = std::min(sets_progress ? amount : Portway::SharedUtils::AddSaturated(progress, amount),
                      last_goal);
  // Refers to the current tier, so it is true again for later progress while that tier is
  // unclaimed.
  event.Completed = progress >= event.ProgressGoal;
  // Comes last because a listener may change the operation lists, and the reference to the
  // progress is not used afterwards.
  ContextLocator::GetContext().EventManager.SendEvent(event);
}

// Returns the record if its current tier can be paid, and throws otherwise. The order of the
// checks matters: a missing record has to be refused before the later ones read it.
static OperationProgress& GetClaimable(const PlayerModel& player, OperationType type,
                                       std::string_view operation) {
  const auto require = [](bool is_met, std::string_view problem, std::string_view uid = {}) {
    if (is_met) return;
    throw ModelException(GameStatus::InvalidArgument,
                         Pellix::Format("Error: Operation {0}{1}", problem, uid));
  };
  OperationProgress* progress = FindProgress(player, type, operation);
  // Can be computed before the check for a record, as it falls back to tier 0 without one.
  const int32_t goal = GetOperationProgressGoal(player, type, operation);
  require(progress, "is Null: validateOperationForClaiming");
  require(goal >= 1, "is data has invalid progress task amount: ", operation);
  require(!progress->Claimed, "Already Claimed ", operation);
  require(progress->CurrentTaskProgress >= goal, "Not Completed ", operation);
  return *progress;
}

// Returns false for an inactive operation and throws if it cannot be claimed, so true means that
// the reward was paid.
bool ClaimDailyOperation(PlayerModel& player, std::string_view operation) {
  if (!IsOperationActive(OperationType::DailyOperation, operation)) return false;
  OperationProgress& progress = GetClaimable(player, OperationType::DailyOperation, operation);
  const std::string_view item = GetContent().GetString(operation, Daily::RewardItem, "");
  const int32_t amount = GetContent().GetInt(operation, Daily::RewardAmount);
  // Throws for an invalid reward while the record is still unchanged, so the player can claim
  // again after the content is corrected.
  ValidateReward(item, amount);
  progress.Claimed = true;
  AddResource(player, item, amount);
  return true;
}

// Pays one tier per call and returns its index, or -1 for an inactive operation. To collect
// several reached tiers, a caller has to call it again.
int32_t ClaimPersistentOperation(PlayerModel& player, std::string_view operation) {
  if (!IsOperationActive(OperationType::PersistentOperation, operation)) return -1;
  OperationProgress& progress = GetClaimable(player, OperationType::PersistentOperation, operation);
  const auto items = GetContent().GetStringArray(operation, Persistent::RewardItems);
  const auto amounts = GetContent().GetIntArray(operation, Persistent::RewardAmounts);
  const int32_t tier = progress.Tier;
  // A tier needs both an item and an amount. With two items and three amounts, tier 2 is refused.
  if (tier >= static_cast<int32_t>(std::min(items.size(), amounts.size()))) {
    throw ModelException(
        GameStatus::InvalidArgument,
        Pellix::Format("Error: No Tier (zero-index) {0} exists for {1}", tier, operation));
  }
  ValidateReward(items[tier], amounts[tier]);
  AddResource(player, items[tier], amounts[tier]);
  // The progress is kept, since the goals of later tiers count from the same start. Claimed is
  // left alone, because it would block the tiers that follow.
  progress.Tier = tier + 1;
  return tier;
}

// Operations that require three-star missions also count those from before the operation existed.

namespace {

// The parts of a task type: three_star_mission:1:Normal gives story 1 and difficulty Normal.
struct ThreeStarTask {
  int32_t Story;
  std::string Difficulty;
};

}  // namespace

// Reads the tasks of active operations without touching the account. Types with fewer than three
// parts are skipped, but a story that is not a number throws.
static std::vector<ThreeStarTask> GetThreeStarTasks() {
  std::vector<ThreeStarTask> tasks;
  for (const Row& row : GetContent().GetRows(SheetId::OperationsPersistent)) {
    const std::string_view type = row.GetString(Persistent::TaskType, "");
    const auto parts = Pellix::StringUtils::StringToList(type, ":");
    if (!row.GetBool(Persistent::IsActive) || parts.size() < 3 ||
        type.find("three_star_mission") == std::string_view::npos) {
      continue;
    }
    try {
      tasks.push_back({.Story = Portway::SharedUtils::Parse(parts[1]), .Difficulty = parts[2]});
    } catch (const Portway::SharedUtils::NumberException&) {
      throw ModelException(GameStatus::MetaInconsistent, "Malformed data in: " + std::string(type));
    }
  }
  return tasks;
}

static void UpdateAllThreeStarMissionCompleteOpertaions(PlayerModel& player,
                                                        const std::vector<ThreeStarTask>& tasks) {
  for (const ThreeStarTask& task : tasks) {
    int32_t count = 0;
    for (const std::string_view mission :
         GetAllMissionIdsForStoryIdAndDifficulty(task.Story, task.Difficulty)) {
      // Three stars are the most a mission can give, so each mission counts once or not at all.
      if (GetStarsFor(*player.Campaign, mission) > 2) count++;
    }
    // Without a win there is nothing to set, and no empty record is created.
    if (count == 0) continue;
    // Puts the task type together again from its parts. The text has to match the one in the
    // content, since operations are found by type here and not by uid.
    SetOperationProgress(player,
                         Pellix::Format("{0}{1}:{2}", OperationTypes::THREE_STAR_MISSION,
                                        task.Story, task.Difficulty),
                         count);
  }
}

/// Counts levels that were reached before the content had a goal for them.
static void CatchUpWithAccountLevel(PlayerModel& player) {
  for (const Row& row : GetContent().GetRows(SheetId::OperationsPersistent)) {
    if (row.GetString(Persistent::TaskType) != OperationTypes::REACH_PLAYER_ACCOUNT_LEVEL ||
        !row.GetBool(Persistent::IsActive)) {
      continue;
    }
    constexpr auto kType = OperationType::PersistentOperation;
    const OperationProgress* progress = FindProgress(player, kType, row.GetUid());
    // Every account begins at level 1, so this level is no progress.
    const int32_t counted = progress ? progress->CurrentTaskProgress : 1;
    // Without the cap, an account at level 12 would lag behind a last goal of 10 forever, since
    // progress never gets past 10. The loop would then stop at this row on each refresh.
    const int32_t reached = std::min(player.GetAccountLevel(), GetLastGoal(kType, row.GetUid()));
    if (counted >= reached) continue;
    // Names the task type and not the uid of the row. The function ends with the first operation
    // that lags behind.
    return SetOperationProgress(player, OperationTypes::REACH_PLAYER_ACCOUNT_LEVEL, reached);
  }
}

// Fills the list anew with the first suitable row of each task type, in the order of the sheet.
// Both level limits are inclusive.
static void ChooseDailyOperations(PlayerModel& player) {
  const int32_t level = player.GetAccountLevel();
  auto& operations = player.DailyOperations->OperationTaskList;
  // Drops yesterday's progress along with rewards that were not claimed.
  operations.Clear();
  std::vector<std::string_view> types;
  for (const Row& row : GetContent().GetRows(SheetId::OperationsDaily)) {
    const std::string_view type = row.GetString(Daily::TaskType, "");
    if (!row.GetBool(Daily::IsActive) || level < row.GetInt(Daily::MinAccountLvl) ||
        level > row.GetInt(Daily::MaxAccountLvl) ||
        std::find(types.begin(), types.end(), type) != types.end()) {
      continue;
    }
    // Noted after the checks above, so a row that is inactive or meant for other levels does not
    // block a later one of the same type.
    types.push_back(type);
    operations.Add(row.GetUid(), std::make_shared<OperationProgress>(
                                     OperationProgress{std::string(row.GetUid())}));
  }
}

static void StartDailyOperations(PlayerModel& player) {
  ChooseDailyOperations(player);
  // The next midnight in the player's time zone. A list that is started at noon lasts twelve
  // hours.
  player.DailyOperations->ExpireTimestamp =
      DateTimeUtils::GetDateAtBeginningOfDay(GetNow(), player.TimeZoneOffset) +
      DateTimeUtils::ONE_DAY_MS;
  // Posted once both the list and its end are in place.
  PostUpdate(PlayerModelUpdateType::RefreshedDailyOperations);
}

// Replaces a list that has ended, but does not start the first one: an end of 0 is left to
// RefreshOperations. Used before progress is counted, it keeps a new day's progress out of the old
// list.
void ReplaceExpiredDailyOperations(PlayerModel& player) {
  const int64_t end = player.DailyOperations->ExpireTimestamp;
  if (end > 0 && GetNow() >= end) StartDailyOperations(player);
}

// Returns whether the daily list was replaced. Missions and levels are caught up on in either
// case.
bool RefreshOperations(PlayerModel& player) {
  // Read first because it throws for malformed content, which must happen before the account is
  // changed.
  const std::vector<ThreeStarTask> tasks = GetThreeStarTasks();
  const OperationTimedProgressGroup& daily = *player.DailyOperations;
  // Stored now, since StartDailyOperations changes both values that it depends on.
  const bool is_due = daily.OperationTaskList.IsEmpty() || GetNow() >= daily.ExpireTimestamp;
  if (is_due) StartDailyOperations(player);
  UpdateAllThreeStarMissionCompleteOpertaions(player, tasks);
  CatchUpWithAccountLevel(player);
  return is_due;
}

bool DoesPlayerHaveUnclaimedDailyOperations(const PlayerModel& player) {
  const auto& operations = player.DailyOperations->OperationTaskList;
  return std::any_of(operations.begin(), operations.end(), [](const auto& entry) {
    const auto& [uid, progress] = entry;
    return !progress->Claimed &&
           progress->CurrentTaskProgress >= GetLastGoal(OperationType::DailyOperation, uid);
  });
}

// Looks at the current tier of each active operation. The range of the tier is tested before it is
// used as an index, so an operation with all tiers claimed counts as done.
bool DoesPlayerHaveUnclaimedPersistentOperations(const PlayerModel& player) {
  const auto& operations = player.PersistentOperations->OperationTaskList;
  return std::any_of(operations.begin(), operations.end(), [&](const auto& entry) {
    const auto& [uid, progress] = entry;
    const auto tiers = GetTiers(uid);
    return IsOperationActive(OperationType::PersistentOperation, uid) && !progress->Claimed &&
           progress->Tier >= 0 && progress->Tier < static_cast<int32_t>(tiers.size()) &&
           progress->CurrentTaskProgress >= tiers[progress->Tier];
  });
}

// Inactive operations are passed over, as they can no longer be claimed, and so is the operation
// that waits for all others, which would otherwise wait for itself. An empty list counts as
// complete.
bool AreAllDailyOperationsComplete(const PlayerModel& player) {
  const auto& operations = player.DailyOperations->OperationTaskList;
  return std::all_of(operations.begin(), operations.end(), [](const auto& entry) {
    const auto& [uid, progress] = entry;
    const Row& row = GetContent().GetRow(SheetId::OperationsDaily, uid);
    return progress->CurrentTaskProgress >= row.GetInt(Daily::TaskAmount) ||
           !row.GetBool(Daily::IsActive) ||
           row.GetString(Daily::TaskType) == OperationTypes::COMPLETE_ALL_DAILY;
  });
}

}  // namespace Vantor::TarvoShared
