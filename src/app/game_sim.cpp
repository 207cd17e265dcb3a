/*
 * Creates the simulation's map and tears down what a battle left in it.
 */
#include "app/game_sim.h"

#include "battle/battle_context.h"
#include "combat/buff_controller.h"
#include "core/logging/debug.h"
#include "loaders/script_sim_loader.h"
#include "loaders/sim_map.h"

namespace Vantor {

GameSim::GameSim() = default;
GameSim::~GameSim() = default;

void GameSim::CreateSimMap() {
  if (Map) Debug::LogWarning("Loading a map without first unloading the previous one");
  // Destroys the old map before the new one is built, so the two never exist together.
  Map.reset();
  Map = std::make_unique<SimMap>();
}

void GameSim::Clear() {
  Map.reset();
  BattleContext.reset();
  BuffController.reset();
  ScriptLoader.reset();
}

}  // namespace Vantor
