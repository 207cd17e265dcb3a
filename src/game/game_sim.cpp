/*
 * Creates the simulation's map, with a warning if one is still there.
 */
#include "game/game_sim.h"

#include "core/logging/debug.h"
#include "loaders/sim_map.h"

namespace Vantor {

void GameSim::CreateSimMap() {
  if (Map) Debug::LogWarning("Loading a map without first unloading the previous one");
  Map.Create();
}

}  // namespace Vantor
