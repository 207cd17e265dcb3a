#include "network/battle/mission_network_behavior.h"

#include "battle/mission/mission_component.h"

namespace Vantor {

void MissionNetworkBehavior::FixedUpdate(float) {
  auto* mission = GetEntity().Get<MissionComponent>();
  if (!mission) return;
  if (IsServer()) {
    SetSyncVar(are_all_players_loaded_, mission->AreAllPlayersLoaded, LOADED_DIRTY_BIT);
    SetSyncVar(has_ended_, mission->HasEnded, ENDED_DIRTY_BIT);
    SetSyncVar(suppress_outro_victory_, mission->SuppressOutroVictory,
               SUPPRESSOUTROVICTORY_DIRTY_BIT);
    SetSyncVar(suppress_outro_defeat_, mission->SuppressOutroDefeat, SUPPRESSOUTRODEFEAT_DIRTY_BIT);
    SetSyncVar(winning_team_, mission->WinningTeam, WINNINGTEAM_DIRTY_BIT);
    SetSyncVar(is_ready_with_results_, mission->IsReadyWithResults, READYWITHRESULTS_DIRTY_BIT);
    SetSyncVar(is_one_player_joined_, mission->IsOnePlayerJoined, ONE_JOINED_DIRTY_BIT);
    if (battle_time_ < 0) SetSyncVar(battle_time_, mission->BattleTime, BATTLE_TIME_DIRTY_BIT);
    if (joined_time_ < 0) SetSyncVar(joined_time_, mission->JoinedTime, JOINED_TIME_DIRTY_BIT);
    return;
  }
  if (!IsClient()) return;
  if (TakeReceived(BATTLE_TIME_DIRTY_BIT)) mission->BattleTime = battle_time_;
  if (TakeReceived(JOINED_TIME_DIRTY_BIT)) mission->JoinedTime = joined_time_;
  if (!TakeReceived(~0U)) return;
  mission->AreAllPlayersLoaded = are_all_players_loaded_;
  mission->HasEnded = has_ended_;
  mission->SuppressOutroVictory = suppress_outro_victory_;
  mission->SuppressOutroDefeat = suppress_outro_defeat_;
  mission->WinningTeam = winning_team_;
  // A client that has waited too long for the results goes on without them.
  mission->IsReadyWithResults |= is_ready_with_results_;
  mission->IsOnePlayerJoined = is_one_player_joined_;
}

}  // namespace Vantor
