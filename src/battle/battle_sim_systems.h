#pragma once

#include <memory>
#include <vector>

#include "entities/system.h"
#include "game/event_observers.h"

namespace Pellix {
class SimSystemManager;
}

namespace Vantor {

/// The systems of a battle, which the current simulation steps for as long as this object lives.
class BattleSimSystems {
 public:
  /// `players`: how many players must load before the battle begins, unless the wait times out.
  explicit BattleSimSystems(int players = 1);
  BattleSimSystems(const BattleSimSystems&) = delete;
  BattleSimSystems& operator=(const BattleSimSystems&) = delete;
  ~BattleSimSystems();

  /// Scripts only start after this call.
  void StartScripts();

 private:
  SimSystemManager& manager_;
  std::vector<std::unique_ptr<SimSystem>> systems_;
  /// Spawns the objects that systems request by events.
  EventObservers requests_;
};

}  // namespace Vantor
