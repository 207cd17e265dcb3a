#include "match/running_battle.h"

#include "game/game_service.h"
#include "game/game_utils.h"
#include "match/battle_context.h"
#include "match/mission_component.h"

namespace Vantor {

const RunningBattle* RunningBattle::GetCurrent() {
  const RunningBattle* battle = GameService::Get().Battle.get();
  return battle && battle->GetGameMode() != VantorGameMode::Invalid ? battle : nullptr;
}

bool RunningBattle::HasMissionEnded() {
  const MissionComponent* mission = MissionComponent::GetCurrent();
  return mission && mission->HasEnded;
}

int32_t RunningBattle::GetBattleTime() {
  const BattleContext* battle = GameService::GetSim().BattleContext.Get();
  return battle ? battle->GetBattleTime() : -1;
}

float RunningBattle::GetReadyTime() {
  return static_cast<float>(GetBattleTime()) * GameUtils::MS_TO_S;
}

}  // namespace Vantor
