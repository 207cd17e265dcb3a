#pragma once

#include <memory>
#include <vector>

#include "game/event_observers.h"

namespace Vantor {

/// Does what time does to the account while the player is at home: characters rest, energy grows,
/// and the day's operations change. It waits while the player's input is blocked.
class TimedPlayerUpdateController {
 public:
  TimedPlayerUpdateController();
  ~TimedPlayerUpdateController();

  /// Overdue updates are done at once.
  void EnableManagers();
  void DisableManagers();

 private:
  class Manager;

  std::vector<std::unique_ptr<Manager>> managers_;
  EventObservers events_;
};

}  // namespace Vantor
