/*
 * Turns one tracking event into progress of the operations whose task type equals the event's.
 * Daily operations are looked up in the account, persistent ones in the content. Each list of uids
 * is complete before its first update, so changes made during the updates can't disturb the
 * iteration.
 */
#include "player_model/rules/operation_tracking_manager.h"

#include <string_view>
#include <vector>

#include "content/content_database.h"
#include "content/schema/live_sheets.h"
#include "player_model/context/shared_context.h"
#include "player_model/rules/operation_rules.h"
#include "player_model/rules/operation_tracking.h"

namespace Vantor::TarvoShared {

using Daily = OperationsDailyColumnId;
using Persistent = OperationsPersistentColumnId;
using Pellix::Row;

// These return uids of the content, which stay valid whatever listeners do to the account.

static std::vector<std::string_view> GetListOfDailyOperationsByType(const PlayerModel& player,
                                                                    std::string_view type) {
  std::vector<std::string_view> uids;
  for (const auto& [uid, progress] : player.DailyOperations->OperationTaskList) {
    const Row& row = GetContent().GetRow(SheetId::OperationsDaily, uid);
    if (row.GetString(Daily::TaskType) == type && row.GetBool(Daily::IsActive)) {
      uids.push_back(row.GetUid());
    }
  }
  return uids;
}

static std::vector<std::string_view> GetPersistentOperationsByType(std::string_view type) {
  std::vector<std::string_view> uids;
  // Goes through the whole sheet instead of the account, so a persistent operation is found even
  // if the account has no progress for it yet.
  for (const Row& row : GetContent().GetRows(SheetId::OperationsPersistent)) {
    if (row.GetString(Persistent::TaskType) == type && row.GetBool(Persistent::IsActive)) {
      uids.push_back(row.GetUid());
    }
  }
  return uids;
}

void OperationTrackingManager::HandleEvent(const ModelEvent& model_event) {
  const auto* event = dynamic_cast<const OperationTrackingEvent*>(&model_event);
  if (!event) return;
  PlayerModel& player = *event->Player;
  // Must come before the lists are built, because they are taken from the daily operations that
  // the account holds at that moment.
  ReplaceExpiredDailyOperations(player);
  for (const std::string_view uid : GetListOfDailyOperationsByType(player, event->OperationType)) {
    UpdateOperationProgress(player, OperationType::DailyOperation, uid, event->Amount,
                            event->SetsProgress);
  }
  // Checked after the updates above, so that the action that completes the last daily operation
  // also counts for the one that requires all others. Later events may get here again, but an
  // operation that has reached its goal doesn't change.
  if (AreAllDailyOperationsComplete(player)) {
    for (const std::string_view uid :
         GetListOfDailyOperationsByType(player, OperationTypes::COMPLETE_ALL_DAILY)) {
      UpdateOperationProgress(player, OperationType::DailyOperation, uid, 1,
                              /*sets_progress=*/false);
    }
  }
  for (const std::string_view uid : GetPersistentOperationsByType(event->OperationType)) {
    UpdateOperationProgress(player, OperationType::PersistentOperation, uid, event->Amount,
                            event->SetsProgress);
  }
}

}  // namespace Vantor::TarvoShared
