#pragma once

#include <memory>

#include "core/host/sim.h"
#include "core/vantor.h"

namespace Vantor {

class BattleContext;
class BuffController;
class ScriptSimLoader;
class SimMap;

/// A simulation with what a battle brings into it; all of that is null while there is none.
class GameSim final : public Sim {
 public:
  GameSim();
  ~GameSim() override;

  /// An empty one. This must be the current simulation.
  void CreateSimMap();
  /// Ends what is left of a battle. This must be the current simulation.
  void Clear();

  std::unique_ptr<ScriptSimLoader> ScriptLoader;
  std::unique_ptr<Vantor::BuffController> BuffController;
  std::unique_ptr<Vantor::BattleContext> BattleContext;
  /// Whoever moves on a map must be gone before it goes; the script loader goes later.
  std::unique_ptr<SimMap> Map;
};

}  // namespace Vantor
