#pragma once

#include "core/collections/owned.h"
#include "core/host/sim.h"
#include "core/vantor.h"

namespace Vantor {

/// A simulation with the managers of a battle, which are null outside of battles.
class GameSim final : public Sim {
 public:
  /// Destroys what is left of a battle, in reverse order. This must be the current simulation.
  void Clear() { owner_.Clear(); }

 private:
  Owner owner_;

 public:
  Owned<class BattleContext> BattleContext{owner_};
  Owned<class BattleNetworkContext> BattleNetworkContext{owner_};
  Owned<class TimelineSimManager> TimelineManager{owner_};
  Owned<class TimelineSimObserver> TimelineSimObserver{owner_};
  Owned<class BehaviorTreeLoader> BehaviorLoader{owner_};
  Owned<class ProjectileSimLoader> ProjectileLoader{owner_};
  Owned<class ScriptSimLoader> ScriptLoader{owner_};
  Owned<class DecisionManager> DecisionManager{owner_};
  Owned<class BuffController> BuffController{owner_};
  Owned<class ProjectileProtectionController> ProjectileProtectionController{owner_};
  Owned<class DamageableSimController> DamageableController{owner_};
  /// Only in the arena.
  Owned<class BattleEventsTracker> BattleEventsTracker{owner_};
  /// Must outlive everything that moves on the map.
  Owned<class SimMap> Map{owner_};
};

}  // namespace Vantor
