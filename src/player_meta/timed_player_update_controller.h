#pragma once

#include <memory>
#include <vector>

#include "game/event_observers.h"

namespace Vantor {

/// Updates the account as time passes while the player is at home: characters rest, energy grows,
/// and daily operations change. Waits while the player's input is disabled.
class TimedPlayerUpdateController {
 public:
  TimedPlayerUpdateController();
  ~TimedPlayerUpdateController();

  /// Attempts overdue updates at once.
  void EnableManagers();
  void DisableManagers();

 private:
  class Manager;

  std::vector<std::unique_ptr<Manager>> managers_;
  EventObservers events_;
};

}  // namespace Vantor
