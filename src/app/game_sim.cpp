#include "app/game_sim.h"

#include "battle/battle_context.h"
#include "combat/buff_controller.h"
#include "loaders/script_sim_loader.h"
#include "loaders/sim_map.h"

namespace Vantor {

GameSim::GameSim() = default;
GameSim::~GameSim() = default;

void GameSim::Clear() {
  Map.reset();
  BattleContext.reset();
  BuffController.reset();
  ScriptLoader.reset();
}

}  // namespace Vantor
