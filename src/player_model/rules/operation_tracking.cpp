/*
 * Reports player actions as events that operations can count. Each public function ends in one
 * helper, which fills in an event and sends it through the context's event manager, so the
 * reporting rules needn't know which operations exist.
 */
#include "player_model/rules/operation_tracking.h"

#include "player_model/context/shared_context.h"

namespace Vantor::TarvoShared {

static void Send(PlayerModel& player, std::string type, int32_t amount, bool sets_progress) {
  OperationTrackingEvent event;
  // The event is destroyed before this returns, so it needn't own the account.
  event.Player = std::shared_ptr<PlayerModel>(std::shared_ptr<void>(), &player);
  event.OperationType = std::move(type);
  event.Amount = amount;
  event.SetsProgress = sets_progress;
  ContextLocator::GetContext().EventManager.SendEvent(event);
}

void TrackOperation(PlayerModel& player, std::string_view type, int32_t amount) {
  Send(player, std::string(type), amount, /*sets_progress=*/false);
}

void TrackOperation(PlayerModel& player, std::string_view type, std::string_view about,
                    int32_t amount) {
  // The type brings its own colon, so "open_crate_tagged:" about "gold" becomes
  // "open_crate_tagged:gold". Listeners compare this whole text with `TaskType`.
  Send(player, std::string(type) + std::string(about), amount, /*sets_progress=*/false);
}

void SetOperationProgress(PlayerModel& player, std::string_view type, int32_t progress) {
  Send(player, std::string(type), progress, /*sets_progress=*/true);
}

}  // namespace Vantor::TarvoShared
