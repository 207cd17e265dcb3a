#include <algorithm>

#include "backend/args/arena_args.h"
#include "content/content_database.h"
#include "content/schema/live_sheets.h"
#include "player_meta/meta_support.h"
#include "player_model/context/shared_context.h"
#include "player_model/rules/operation_rules.h"

namespace Vantor::PlayerMetaUtils {

std::shared_ptr<Rules::OperationTimedProgressGroup> GetDailyOperations() {
  return GetPlayer()->DailyOperations;
}

std::shared_ptr<Rules::OperationProgressGroup> GetPersistentOperations() {
  return GetPlayer()->PersistentOperations;
}

static Rules::RecordMap<Rules::OperationProgress> GetActiveOperations(
    const Rules::OperationProgressGroup& group, Rules::OperationType type) {
  Rules::RecordMap<Rules::OperationProgress> active;
  for (const auto& [uid, progress] : group.OperationTaskList) {
    if (Rules::IsOperationActive(type, uid)) active.Add(uid, progress);
  }
  return active;
}

Rules::RecordMap<Rules::OperationProgress> GetAvailableDailyOperations() {
  return GetActiveOperations(*GetDailyOperations(), Rules::OperationType::DailyOperation);
}

Rules::RecordMap<Rules::OperationProgress> GetAvailablePersistentOperations() {
  return GetActiveOperations(*GetPersistentOperations(), Rules::OperationType::PersistentOperation);
}

bool AreAllDailyOperationsClaimed() {
  return std::ranges::all_of(ListRecords(GetDailyOperations()->OperationTaskList),
                             &Rules::OperationProgress::Claimed);
}

bool DoesPlayerHaveUnclaimedDailyOperations() {
  return Rules::DoesPlayerHaveUnclaimedDailyOperations(*GetPlayer());
}

bool DoesPlayerHaveUnclaimedPersistentOperations() {
  return Rules::DoesPlayerHaveUnclaimedPersistentOperations(*GetPlayer());
}

bool DoesPlayerHaveUnclaimedOperations() {
  return DoesPlayerHaveUnclaimedPersistentOperations() || DoesPlayerHaveUnclaimedDailyOperations();
}

bool IsOperationReadyToCollect(Uid operation) {
  auto progress = FindRecord(GetDailyOperations()->OperationTaskList, operation);
  if (!progress) {
    progress = FindRecord(GetPersistentOperations()->OperationTaskList, operation);
    // After its last tier was paid, an operation keeps its progress and isn't marked as claimed.
    const auto goals =
        Rules::GetContent().GetIntArray(operation, OperationsPersistentColumnId::TaskAmounts);
    if (!progress || progress->Tier >= std::ssize(goals)) return false;
  }
  return !progress->Claimed &&
         progress->CurrentTaskProgress >= GetOperationProgressGoal(operation, progress->Tier);
}

int32_t GetOperationProgressGoal(Uid operation, int32_t tier) {
  const ContentDatabase& content = Rules::GetContent();
  if (content.HasUid(SheetId::OperationsDaily, operation)) {
    return content.GetInt(operation, OperationsDailyColumnId::TaskAmount);
  }
  const auto goals = content.GetIntArray(operation, OperationsPersistentColumnId::TaskAmounts);
  return goals.empty() ? 0 : goals[std::clamp<ptrdiff_t>(tier, 0, std::ssize(goals) - 1)];
}

int32_t GetOperationTier(Uid operation) {
  const auto progress = FindRecord(GetPersistentOperations()->OperationTaskList, operation);
  return progress ? progress->Tier : 0;
}

static Rules::OperationArgs MakeOperationArgs(Uid operation) {
  Rules::OperationArgs args;
  args.OperationUId = operation;
  return args;
}

void ClaimDailyOperations(Uid operation) {
  Predict({"operations.claimDailyOperation", MakeOperationArgs(operation)},
          [&](PlayerModel& player) { Rules::ClaimDailyOperation(player, operation); });
}

void ClaimPersistentOperations(Uid operation) {
  Predict({"operations.claimPersistentOperation", MakeOperationArgs(operation)},
          [&](PlayerModel& player) { Rules::ClaimPersistentOperation(player, operation); });
}

void RefreshDailyOperations() {
  Predict({"operations.refreshOperations", Rules::RefreshOperationArgs()},
          [](PlayerModel& player) { Rules::RefreshOperations(player); });
}

}  // namespace Vantor::PlayerMetaUtils
