#include "match/mission_component.h"

#include <algorithm>

#include "content/configs/constants.h"
#include "content/configs/settings.h"
#include "core/logging/debug.h"
#include "entities/state_hash.h"
#include "entities/system_manager.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/payloads/mission_payloads.h"
#include "match/battle_context.h"
#include "network/replication/network_utils.h"

namespace Vantor {

MissionComponent* MissionComponent::GetCurrent() {
  const BattleContext* battle = GameService::GetSim().BattleContext.Get();
  return battle ? battle->MissionEntity.Find<MissionComponent>() : nullptr;
}

void MissionComponent::Update(uint32_t dt) {
  for (int32_t* clock : {&BattleTime, &JoinedTime}) {
    if (*clock >= 0) *clock += static_cast<int32_t>(dt);
  }
  if (IsOnePlayerJoined && JoinedTime < 0 && NetworkUtils::IsAuthoritativeSim()) JoinedTime = 0;

  if (AreAllPlayersLoaded && NetworkUtils::IsClientSimWhenPossiblyAlsoHost() &&
      !std::exchange(did_send_loaded_event_, true)) {
    SendSimEvent(EventId::AllPlayersFinishedLoading);
  }
  if (HasEnded && !std::exchange(did_send_end_event_, true)) OnEnded();
  if (IsReadyWithResults && !std::exchange(did_send_timer_event_, true)) OnResultsReady();
}

void MissionComponent::OnEnded() {
  if (!Service::GetSim().IsClient()) return;
  MissionCompleteEventInfo info;
  info.WinTeam = WinningTeam;
  info.HasLoserQuit = HasLoserQuit;
  info.SuppressEndSequenceVictory = SuppressOutroVictory;
  info.SuppressEndSequenceDefeat = SuppressOutroDefeat;
  SendClientEvent(EventId::MissionEndSeen, info);
  // A cancelled match has no results.
  if (NetworkUtils::IsAuthoritativeSim() || WinningTeam == Constants::CANCEL_TEAM) return;
  results_timeout_timer_.Start(RESULTS_TIMEOUT_DURATION, [this] {
    Debug::LogError("Mission Component [Client]: Waiting to retrieve results timed out!");
    IsReadyWithResults = true;
  });
}

void MissionComponent::OnResultsReady() {
  // Devices leave a cancelled match through a dialog; servers can only end it here.
  const bool is_left_otherwise =
      WinningTeam == Constants::CANCEL_TEAM && !Settings::GetInstance().IsHeadlessServer;
  if (is_left_otherwise || !NetworkUtils::IsClientSimWhenPossiblyAlsoHost()) return;
  results_timeout_timer_.Stop();
  mission_end_timer_.Start(END_WAIT_TIME, [this] {
    SendClientEvent(EventId::MissionEndTimerExpired, *GetAttachedEntity());
  });
}

void MissionComponent::OnAttached(Entity&) { WinningTeam = Constants::TEAM_INVALID; }

void MissionComponent::OnDetached(Entity&) {
  static_cast<MissionProgress&>(*this) = {};
  did_send_loaded_event_ = did_send_end_event_ = did_send_timer_event_ = false;
  mission_end_timer_.Stop();
  results_timeout_timer_.Stop();
}

void MissionComponent::AddState(StateHash& hash) const {
  hash.Add(IsOnePlayerJoined, AreAllPlayersLoaded, HasEnded, WinningTeam, BattleTime, JoinedTime);
}

MissionSimSystem& MissionSimSystem::GetCurrent() {
  return static_cast<MissionSimSystem&>(
      *Service::GetSim().GetSimSystems().GetSimSystem(SystemId::Mission));
}

void MissionSimSystem::OnSystemSimTime(uint32_t dt, Entity& entity) {
  entity.Get<MissionComponent>()->Update(dt);
}

void MissionSimSystem::Set(bool MissionProgress::*flag) {
  PeekEntities([&](Entity& entity) { entity.Get<MissionComponent>()->*flag = true; });
}

void MissionSimSystem::StartMission() {
  PeekEntities([](Entity& entity) {
    int32_t& time = entity.Get<MissionComponent>()->BattleTime;
    time = std::max(time, 0);
  });
}

void MissionSimSystem::EndMission(const MissionCompleteEventInfo& info) {
  int count = 0;
  PeekEntities([&](Entity& entity) {
    auto& mission = *entity.Get<MissionComponent>();
    if (mission.HasEnded) return;
    mission.HasEnded = true;
    mission.WinningTeam = info.WinTeam;
    mission.HasLoserQuit = info.HasLoserQuit;
    mission.SuppressOutroVictory = info.SuppressEndSequenceVictory;
    mission.SuppressOutroDefeat = info.SuppressEndSequenceDefeat;
    count++;
  });
  if (count > 1) throw InvalidOperationException("Too many mission entities");
}

}  // namespace Vantor
