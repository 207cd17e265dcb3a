#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/text/enum_table.h"
#include "player_model/context/model_event_manager.h"
#include "player_model/model/player_model.h"

namespace Vantor::TarvoShared {

// Operations are tasks with a reward. Daily operations have one goal; persistent operations can
// have several, one after the other: their tiers.

PELLIX_ENUM(OperationType, DailyOperation, PersistentOperation);

/// The progress of an operation has changed.
struct OperationUpdatedEvent : ModelEvent {
  static constexpr std::string_view GROUP = "client_operation_events";

  std::string_view GetGroup() const override { return GROUP; }

  std::string OperationUid;
  /// Whether the goal is reached.
  bool Completed = false;
  OperationType Type = OperationType::DailyOperation;
  int32_t ProgressDelta = 0;
  int32_t ProgressGoal = 0;
};

bool IsOperationActive(OperationType type, std::string_view operation);
/// The operation's position in lists.
int32_t GetOperationSortOrder(OperationType type, std::string_view operation);
/// For a persistent operation, the goal of the next unrewarded tier; -1 if there is none.
int32_t GetOperationProgressGoal(const PlayerModel& player, OperationType type,
                                 std::string_view operation);

/// Adds to the progress or replaces it, up to the last goal. An operation that has reached that
/// goal doesn't change any more.
void UpdateOperationProgress(PlayerModel& player, OperationType type, std::string_view operation,
                             int32_t amount, bool sets_progress);

/// False, and no reward is granted, if the operation is not active any more.
bool ClaimDailyOperation(PlayerModel& player, std::string_view operation);
/// Returns the index of the tier that was rewarded, or -1 if the operation is not active any more.
int32_t ClaimPersistentOperation(PlayerModel& player, std::string_view operation);

/// Must be called before progress is counted: a battle may have begun before midnight. Does nothing
/// if the player has never had daily operations.
void ReplaceExpiredDailyOperations(PlayerModel& player);

/// Replaces expired or missing daily operations; true if it did. Persistent operations for account
/// levels and three-star missions also get the progress from before they existed.
bool RefreshOperations(PlayerModel& player);

bool DoesPlayerHaveUnclaimedDailyOperations(const PlayerModel& player);
bool DoesPlayerHaveUnclaimedPersistentOperations(const PlayerModel& player);

/// Whether all are complete, claimed or not. Ignores inactive operations and the one that requires
/// all others.
bool AreAllDailyOperationsComplete(const PlayerModel& player);

}  // namespace Vantor::TarvoShared
