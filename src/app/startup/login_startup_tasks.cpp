/*
 * Creates the backend client in one call and polls it for its login in later ones, then copies the
 * backend's settings into `JoinedHost` through a callback.
 */
#include "app/startup/login_startup_tasks.h"

#include <algorithm>

#include "backend/client/connection/tarvo_client.h"
#include "backend/results/login_results.h"
#include "content/configs/joined_host.h"
#include "game/game_service.h"
#include "player_meta/player_meta_utils.h"

namespace Vantor {

bool LoadPlayerStartupTask::OnStart() {
  GameService::Get().TarvoClient.Create();
  return false;
}

bool LoadPlayerStartupTask::OnProgress(float) {
  const TarvoClient* client = TarvoClient::GetInstance();
  // A client that does not exist yet counts as not logged in, so the task goes on waiting.
  return client && client->IsLoggedIn();
}

void LoadTarvoSettings(const OnStepDone& done) {
  using TarvoShared::View;
  const auto apply = [done](const TarvoShared::GetClientSettingsResult& result) {
    const auto settings = View(result.Settings);
    // Settings past the first `MAX_SETTINGS` are dropped, in the order in which the result lists
    // them.
    const size_t count = std::min(settings.size(), size_t{JoinedHost::MAX_SETTINGS});
    for (const auto& setting : settings.first(count)) {
      JoinedHost::Set(View(setting->Name), View(setting->Value));
    }
    done();
  };
  // The game can be played without these settings.
  if (!PlayerMetaUtils::GetClientSettings(apply)) done();
}

}  // namespace Vantor
