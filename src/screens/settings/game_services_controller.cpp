/*
 * Carries messages between the platform's game services, the manager and the player's tasks.
 * Callbacks from the platform arrive by name at `Receiver`, which passes them to the current
 * controller or its manager. A successful sign-in stores the token, which sets off the account
 * look-up, and then catches up on achievements. From the constructor on, task events are
 * translated into achievement calls, with the content database deciding which tasks count and
 * whether they count in steps.
 */
#include "screens/settings/game_services_controller.h"

#include "content/content_database.h"
#include "content/schema/live_sheets.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "platform/device/plugin_receiver.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/operation_progress.h"
#include "screens/settings/account_sync_controller.h"

namespace Vantor {

using TarvoShared::OperationType;
using TarvoShared::OperationUpdatedEvent;

// Looks up the controller for each message instead of keeping a pointer, since it outlives the
// controller when the game reloads. Messages with other names are ignored.
class GameServicesController::Receiver final : public PluginReceiver {
  void OnPluginMessage(const std::string& method, const std::string& text) override {
    // While the game reloads, nothing can receive the message.
    if (!GameService::HasInstance()) return;
    GameServicesController* game = GameService::Get().GameServicesController.Get();
    if (!game) return;
    if (method == "GameServicesUserIdCallback") game->GetManager().HandleUserIdCallback(text);
    if (method == "GameServicesAuthTokenCallback") game->OnSignedIn(text);
    if (method == "GameServicesSignInFailedCallback") game->OnSignInFailed(text);
  }
};

/// Empty for a task without an achievement. Daily tasks never have one.
static std::string_view GetAchievementId(std::string_view operation, OperationType type) {
  if (type != OperationType::PersistentOperation) return "";
  return Service::GetContentDatabase().GetString(
      operation, OperationsPersistentColumnId::AndroidAchievementIds, "");
}

static bool IsOperationIncremental(std::string_view operation, OperationType type) {
  // The type is tested first because the column belongs to persistent tasks; for other types the
  // database isn't asked.
  return type == OperationType::PersistentOperation &&
         Service::GetContentDatabase().GetBool(operation,
                                               OperationsPersistentColumnId::IsAndroidIncremental);
}

GameServicesController::GameServicesController(std::unique_ptr<IGameServicesManager> manager)
    : manager_(std::move(manager)) {
  PluginReceiver::Install<Receiver>(GAME_SERVICES_OBJECT_NAME);
  events_.OnClient(EventId::OperationCompleted, [this](const Boxed<OperationUpdatedEvent>& event) {
    OnOperationCompleted(event.Value);
  });
  events_.OnClient(
      EventId::OperationProgressUpdated,
      [this](const Boxed<OperationUpdatedEvent>& event) { OnOperationProgressed(event.Value); });
}

void GameServicesController::AttemptAutomaticSignInPrompt() {
  if (!PlayerMetaUtils::HasCompletedFue()) return;
  // At the start no link is known yet, so that linked players are signed in again.
  const auto& account = GameService::Get().AccountSyncCtrl;
  // A missing account controller counts as having no link.
  const std::string previous = account ? account->GetAccountProviderPlayerId() : "";
  const bool has_declined = manager_->HasBeenPromptedForSignIn();
  Debug::LogInfoFormat("Attempt Auto Sign-In. Denied: {0} Prev PlayerId: {1}", has_declined,
                       previous);
  // The default manager reports that it has already prompted, so nothing happens on a platform
  // without game services.
  if (!has_declined && previous.empty()) manager_->SignIn();
}

void GameServicesController::OnSignedIn(std::string_view token) {
  Debug::LogInfo("Game Services Successful Login");
  // Without a backend client the token is dropped: no sign-in event is sent, and no achievements
  // are reported.
  if (!PlayerMetaUtils::IsTarvoClientAvailable()) return;
  // With the Android manager this sends `GameServicesSignedIn`, at which `AccountSyncController`
  // starts its look-up.
  manager_->HandleAuthTokenCallback(token);
  ProcessAchievementsSinceLastLogin();
}

void GameServicesController::OnSignInFailed(std::string_view error) {
  Debug::LogInfoFormat("Game Services Failed Login: {0}", error);
  manager_->HandleSignInFailedCallback();
}

// Runs at each successful sign-in over all persistent tasks in the player's record, including
// those reported before. It therefore passes totals instead of differences: a task at 7 steps is
// reported as 7 each time, where an increment would add 7 again.
void GameServicesController::ProcessAchievementsSinceLastLogin() {
  constexpr auto kType = OperationType::PersistentOperation;
  const auto operations = PlayerMetaUtils::GetPersistentOperations();
  for (const auto& [uid, progress] : operations->OperationTaskList) {
    const std::string_view achievement = GetAchievementId(uid, kType);
    if (achievement.empty()) continue;
    const int32_t steps = progress->CurrentTaskProgress;
    if (IsOperationIncremental(uid, kType)) {
      // The current total, whether or not a goal has been reached.
      manager_->SetAchievementSteps(achievement, steps);
    } else if (steps >= PlayerMetaUtils::GetOperationProgressGoal(uid, 0)) {
      manager_->UnlockAchievement(achievement);
    }
  }
}

void GameServicesController::OnOperationCompleted(const OperationUpdatedEvent& operation) {
  const std::string& uid = operation.OperationUid;
  const std::string_view achievement = GetAchievementId(uid, operation.Type);
  if (achievement.empty()) return;
  if (IsOperationIncremental(uid, operation.Type)) {
    // Sets the full goal of the task's current tier, so the total no longer depends on whether
    // every single increment has arrived, for instance while signed out.
    manager_->SetAchievementSteps(achievement, PlayerMetaUtils::GetOperationProgressGoal(
                                                   uid, PlayerMetaUtils::GetOperationTier(uid)));
  } else {
    manager_->UnlockAchievement(achievement);
  }
}

void GameServicesController::OnOperationProgressed(const OperationUpdatedEvent& operation) {
  // Tasks without steps have nothing to report until they are completed.
  if (!IsOperationIncremental(operation.OperationUid, operation.Type)) return;
  const std::string_view achievement = GetAchievementId(operation.OperationUid, operation.Type);
  if (!achievement.empty()) {
    // Passes the difference from the event, in contrast to the totals used on sign-in and
    // completion.
    manager_->IncrementAchievement(achievement, operation.ProgressDelta);
  }
}

}  // namespace Vantor
