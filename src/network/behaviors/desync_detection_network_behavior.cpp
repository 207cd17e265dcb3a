/*
 * Turns a difference noticed on a client into a log entry on the server. `Report` runs on the
 * client: it logs locally, then sends the command through the behaviour of the local player's
 * hero. `CmdDesyncDetection` handles it on the server's copy of that hero, finds the player it
 * belongs to, and logs only that player's first report.
 */
#include "network/behaviors/desync_detection_network_behavior.h"

#include <utility>

#include "core/logging/debug.h"
#include "game/game_service.h"
#include "match/battle_match_info.h"
#include "match/running_battle.h"
#include "network/replication/network_component.h"
#include "network/replication/network_manager.h"
#include "network/replication/network_utils.h"
#include "teams/battle_events_tracker.h"
#include "teams/player_manager_component.h"

namespace Vantor {

void DesyncDetectionNetworkBehavior::Report(InstanceId net_id, bool is_position_desynced,
                                            bool is_active_desynced) {
  const auto& battle = GameService::Get().Battle;
  const auto* network = NetworkManager::GetCurrent();
  const int32_t ping = network ? network->GetPing() : 0;
  // This entry is written even if the report can't be sent afterwards, for instance because there
  // is no local hero. Without a battle, the room appears as "null".
  Debug::LogErrorFormat(NetworkUtils::DESYNC_ERROR_MESSAGE_SIMPLE, false,
                        battle ? battle->GetMatchInfo()->Room : "null", net_id.Value,
                        is_position_desynced, is_active_desynced, ping);
  // A client can only send commands for its player's hero. The report is therefore always sent
  // through this hero, even if it is about another character.
  const auto* hero = GameService::GetView().LocalPlayerCharacter.Find<NetworkComponent>();
  auto* voice = hero ? hero->GetBehavior<DesyncDetectionNetworkBehavior>() : nullptr;
  if (!voice) return;
  voice->Call<&DesyncDetectionNetworkBehavior::CmdDesyncDetection>(net_id, is_position_desynced,
                                                                   is_active_desynced, ping);
}

void DesyncDetectionNetworkBehavior::CmdDesyncDetection(InstanceId net_id,
                                                        bool is_position_desynced,
                                                        bool is_active_desynced, int32_t ping) {
  const auto& battle = GameService::Get().Battle;
  const auto* network = NetworkManager::GetCurrent();
  if (!battle || !network) return;
  // Must come before the lookups below, which have to yield the server's player and events.
  const SimScope in_server(true);
  auto* player = PlayerManagerComponent::Of(&GetEntity());
  // The player follows from the hero that received the command, not from `net_id`, which is only
  // logged. `std::exchange` sets the flag and returns its old value, so a second report ends here.
  if (!player || std::exchange(player->HasReportedDesync, true)) return;
  const BattleEventsTracker* tracker = GameService::GetSim().BattleEventsTracker.Get();
  // Only a warning, since a modified client can report anything.
  Debug::LogWarningFormat(
      "IsServer:{0} De-sync detected! Room:{1} PlayerNumber:{2} NetId:{3} Position:{4} "
      "IsActive:{5} MapId:{6} Ping:{7}\n{8}\nEvents:\n{9}",
      true, battle->GetMatchInfo()->Room, player->PlayerNumber, net_id.Value, is_position_desynced,
      is_active_desynced, battle->GetMapCmsId(), ping, network->DescribePlayers(),
      tracker ? tracker->GetAllSavedEvents() : "Unavailable");
}

}  // namespace Vantor
