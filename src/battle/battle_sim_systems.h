#pragma once

#include <memory>
#include <vector>

#include "entities/system.h"
#include "game/event_observers.h"
#include "platform/system/subscription.h"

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

  /// Scripts only start after this call.
  void StartScripts();

 private:
  SimSystemManager& manager_;
  std::vector<std::unique_ptr<SimSystem>> systems_;
  /// Spawns the objects that systems request by events.
  EventObservers requests_;
  /// Declared last, to remove the systems before they are destroyed, even if the constructor
  /// throws.
  Subscription registrations_;
};

}  // namespace Vantor
