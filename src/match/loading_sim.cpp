#include "match/loading_sim.h"

#include <algorithm>

#include "entities/state_hash.h"
#include "game/event_id.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "match/battle_context.h"
#include "match/mission_component.h"
#include "match/running_battle.h"
#include "network/replication/network_utils.h"

namespace Vantor {

void LoadingSimComponent::SetCurrentProgress(int progress) {
  version_++;
  current_progress_ = std::clamp(progress, current_progress_, LOADED);
}

void LoadingSimComponent::FireEntityReady() {
  if (!std::exchange(has_started_, true)) SendEvent(EventId::EntityReady);
}

void LoadingSimComponent::AddState(StateHash& hash) const {
  hash.Add(has_started_, current_progress_);
}

void LoadingSimComponent::OnDetached(Entity&) {
  has_started_ = false;
  version_ = current_progress_ = 0;
}

void LoadingSimSystem::OnSystemIterBegin() {
  total_loaded_ = 0;
  const MissionComponent* mission = MissionComponent::GetCurrent();
  if (is_intro_over_ || !mission || mission->BattleTime < 0) return;
  const auto& battle = GameService::Get().Battle;
  const bool has_intro = battle && battle->GetGameMode() == VantorGameMode::ArenaPvP;
  const int32_t seconds = has_intro ? GameUtils::GetGameConstantAsInt("PVP_TIME_INTRO") : 0;
  is_intro_over_ = mission->BattleTime > int64_t{seconds} * 1000;
}

void LoadingSimSystem::OnSystemSimTime(uint32_t, Entity& entity) {
  auto* loading = entity.Get<LoadingSimComponent>();
  if (!loading) return;
  if (loading->GetCurrentProgress() == LoadingSimComponent::LOADED) total_loaded_++;
  if (is_intro_over_) loading->FireEntityReady();
}

void LoadingSimSystem::OnSystemIterEnd() {
  const MissionComponent* mission = MissionComponent::GetCurrent();
  if (!mission || mission->AreAllPlayersLoaded || !NetworkUtils::IsAuthoritativeSim()) return;
  const auto has_waited_enough = [&] {
    return mission->JoinedTime >= 0 &&
           GameService::GetSim().BattleContext->GetPlayerManagerCount() == total_players_ &&
           mission->JoinedTime >
               int64_t{GameUtils::GetGameConstantAsInt("PVP_START_TIMEOUT_LOW")} * 1000;
  };
  if (total_loaded_ >= total_players_ || has_waited_enough()) {
    MissionSimSystem::GetCurrent().SetAllPlayersAsLoaded();
  }
}

}  // namespace Vantor
