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
  /// `players`: for how many the battle waits.
  explicit BattleSimSystems(int players = 1);
  BattleSimSystems(const BattleSimSystems&) = delete;
  BattleSimSystems& operator=(const BattleSimSystems&) = delete;
  ~BattleSimSystems();

  /// No script starts before.
  void StartScripts();

 private:
  SimSystemManager& manager_;
  std::vector<std::unique_ptr<SimSystem>> systems_;
  /// Handles the systems' requests.
  EventObservers requests_;
};

}  // namespace Vantor
