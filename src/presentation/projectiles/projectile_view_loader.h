#pragma once

#include "game/event_observers.h"

namespace Vantor {

/// Gives the projectiles of the client's simulation their art, which stays on their entities from
/// shot to shot, and starts each shot's view.
class ProjectileViewLoader {
 public:
  ProjectileViewLoader();

 private:
  EventObservers events_;
};

}  // namespace Vantor
