#pragma once

#include "game/event_observers.h"

namespace Vantor {

/// Loads the art of projectiles in the client's simulation, and shows their shots. A projectile's
/// entity keeps loaded art for later shots.
class ProjectileViewLoader {
 public:
  ProjectileViewLoader();

 private:
  EventObservers events_;
};

}  // namespace Vantor
