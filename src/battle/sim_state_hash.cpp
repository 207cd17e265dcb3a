/*
 * Folds the simulation into one 64-bit number: the seed's two halves, each system, the map, the
 * battle context and the projectile protection.
 */
#include "battle/sim_state_hash.h"

#include "combat/projectiles/projectile_protection.h"
#include "core/utils/sim_rand.h"
#include "entities/map/sim_map.h"
#include "entities/state_hash.h"
#include "entities/system_manager.h"
#include "game/game_service.h"
#include "match/battle_context.h"

namespace Vantor {

uint64_t HashSimState() {
  const GameSim& sim = GameService::GetSim();
  StateHash hash;
  const RandSimSeed seed = sim.GetSimRand().GetSeed();
  hash.Add(seed.SimSeedA, seed.SimSeedB);
  // Counts from 0 to Count - 1, so the ids must have no gaps and Count must stay last.
  for (int id = 0; id < static_cast<int>(SystemId::Count); id++) {
    hash.Add(sim.GetSimSystems().GetSimSystem(SystemId{id}));
  }
  hash.Add(sim.Map.Get());
  hash.Add(sim.BattleContext.Get(), sim.ProjectileProtectionController.Get());
  return hash.Finish();
}

}  // namespace Vantor
