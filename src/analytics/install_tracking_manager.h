#pragma once

#include "game/event_observers.h"

namespace Vantor {

/// Tells the attribution service how new players get on, by which it judges what brought them.
class InstallTrackingManager {
 public:
  InstallTrackingManager();

 private:
  EventObservers events_;
};

}  // namespace Vantor
