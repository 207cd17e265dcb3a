/*
 * Creates the alliance manager in every case, but holds up the start only if the feature is
 * available and the player has a guild.
 */
#include "app/startup/alliance_startup_task.h"

#include "backend/client/connection/tarvo_client.h"
#include "device/feature_utils.h"
#include "game/game_service.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_model/model/guild_info.h"

namespace Vantor {

bool AllianceStartupTask::OnStart() {
  AllianceManager& manager = GameService::Get().AllianceManager.Create();
  if (!FeatureUtils::IsAllianceFeatureAvailable()) return true;
  const auto guild = TarvoClient::GetInstance()->GetGuildInfo();
  if (!guild || TarvoShared::View(guild->GuildId).empty()) return true;
  // Subscribed before the update is requested, so that even an immediate answer is heard. The
  // first answer ends the task.
  events_.OnClient(EventId::AllianceUpdated, [this] {
    events_.Clear();
    is_done_ = true;
  });
  manager.UpdateAllianceData();
  manager.SetFromStartupTask();
  return false;
}

}  // namespace Vantor
