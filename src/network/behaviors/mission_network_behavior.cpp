#include "network/behaviors/mission_network_behavior.h"

#include <algorithm>

#include "content/configs/constants.h"
#include "entities/system_manager.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/payloads/mission_payloads.h"
#include "match/battle_context.h"
#include "match/mission_component.h"
#include "teams/player_manager_component.h"

namespace Vantor {

/// Clamps a received time, so that a hostile server can't make clocks overflow.
static int32_t ToTimeOfBattle(int32_t received) {
  constexpr int32_t kDay = 24 * 60 * 60 * 1000;
  return std::clamp(received, -1, kDay);
}

/// Calls `call` for each player, with the player's results and whether the player is in team B.
static void ForEachPlayer(auto&& call) {
  for (const auto& [number, entity] : GameService::GetSim().BattleContext->GetPlayerManagers()) {
    if (const auto* player = PlayerManagerComponent::Find(number)) {
      call(player->GetBattleResultsTracker(), player->GetPlayerTeam() == Constants::TEAM_B);
    }
  }
}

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
    SetSyncVar(has_loser_quit_, mission->HasLoserQuit, LOSER_QUIT_DIRTY_BIT);
    SetSyncVar(is_ready_with_results_, mission->IsReadyWithResults, READYWITHRESULTS_DIRTY_BIT);
    SetSyncVar(is_one_player_joined_, mission->IsOnePlayerJoined, ONE_JOINED_DIRTY_BIT);
    if (battle_time_ < 0 || mission->BattleTime - battle_time_ >= CLOCK_INTERVAL) {
      SetSyncVar(battle_time_, mission->BattleTime, BATTLE_TIME_DIRTY_BIT);
    }
    if (joined_time_ < 0) SetSyncVar(joined_time_, mission->JoinedTime, JOINED_TIME_DIRTY_BIT);
    return CollectScore();
  }
  if (!IsClient()) return;
  if (TakeReceived(BATTLE_TIME_DIRTY_BIT)) TakeBattleTime(mission->BattleTime);
  if (TakeReceived(JOINED_TIME_DIRTY_BIT)) mission->JoinedTime = ToTimeOfBattle(joined_time_);
  TakeScore();
  if (!TakeReceived(~0U)) return;
  mission->AreAllPlayersLoaded = are_all_players_loaded_;
  mission->HasEnded = has_ended_;
  mission->SuppressOutroVictory = suppress_outro_victory_;
  mission->SuppressOutroDefeat = suppress_outro_defeat_;
  mission->WinningTeam = winning_team_;
  mission->HasLoserQuit = has_loser_quit_;
  // If the battle's results aren't ready in time, the client stops waiting for them and sets
  // `IsReadyWithResults` to true itself. A received `false` must not undo this.
  mission->IsReadyWithResults |= is_ready_with_results_;
  mission->IsOnePlayerJoined = is_one_player_joined_;
}

void MissionNetworkBehavior::CollectScore() {
  ForEachPlayer([this](const BattleResultsTracker& results, bool is_b) {
    SetSyncVar(is_b ? defeated_by_b_ : defeated_by_a_, results.GetDefeated(), SCORE_DIRTY_BIT);
  });
}

void MissionNetworkBehavior::TakeScore() {
  // The received score is applied in each step, because players may be spawned on the client after
  // the score was received.
  ForEachPlayer([this](BattleResultsTracker& results, bool is_b) {
    results.SetDefeated(is_b ? defeated_by_b_ : defeated_by_a_);
  });
  if (!TakeReceived(SCORE_DIRTY_BIT)) return;
  SendSimEvent(EventId::PvpScoreUpdated,
               PvpScoreEventInfo(defeated_by_a_.ComputeScore(), defeated_by_b_.ComputeScore()));
}

void MissionNetworkBehavior::TakeBattleTime(int32_t& clock) const {
  // Messages need some time to arrive, so the client's clock may be slightly ahead of the received
  // time. The clock is only set back if it is ahead by more than this many milliseconds.
  constexpr int32_t kLatest = 1000;
  const int32_t received = ToTimeOfBattle(battle_time_);
  const int32_t ahead = clock - received;
  if (ahead < 0 && clock >= 0) {
    // The device has skipped steps, for instance while it was suspended. The abilities' cooldowns
    // must also be reduced by the skipped time.
    SimSystem* abilities = Service::GetSim().GetSimSystems().GetSimSystem(SystemId::AbilitySim);
    if (abilities) abilities->OnSimTime(static_cast<uint32_t>(-ahead));
  }
  if (ahead < 0 || ahead > kLatest) clock = received;
}

}  // namespace Vantor
