/*
 * Forwards logins and the end of the first tutorial to the attribution service, with observers
 * that are registered on construction.
 */
#include "analytics/install_tracking_manager.h"

#include <memory>
#include <string>

#include "backend/results/login_results.h"
#include "core/collections/tuples.h"
#include "platform/device/attribution_component.h"
#include "player_model/tutorial_ids.h"

namespace Vantor {

static void FireEvent(const char* name) { AttributionComponent::SendEvent(name, "1"); }

InstallTrackingManager::InstallTrackingManager() {
  events_.OnClient(EventId::PlayerLoginCompleted,
                   [](const Boxed<std::shared_ptr<TarvoShared::LoginResult>>& login) {
                     // Only the login that the backend counts as the day's first reports a day,
                     // but each one reports a session: three logins in a day send one `dayPlayed`
                     // and three `sessionPlayed`.
                     if (login.Value->DailyLoginCount == 1) FireEvent("dayPlayed");
                     FireEvent("sessionPlayed");
                   });
  events_.OnClient(EventId::TutorialCompleted, [](const Boxed<std::string>& tutorial) {
    if (tutorial.Value == TutorialIds::INITIAL_FUE_LAST_STEP) FireEvent("tutorialComplete");
  });
}

}  // namespace Vantor
