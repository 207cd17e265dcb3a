#pragma once

#include "game/event_observers.h"

namespace Vantor {

/// Reports the progress of players to the attribution service, which rates the advertisements that
/// brought them.
class InstallTrackingManager {
 public:
  InstallTrackingManager();

 private:
  EventObservers events_;
};

}  // namespace Vantor
