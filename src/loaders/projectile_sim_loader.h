#pragma once

#include "game/event_observers.h"

namespace Vantor {

class ProjectileEntity;
struct ProjectileShot;

/// Sets up all projectiles that are fired in the simulation in which this is created.
class ProjectileSimLoader {
 public:
  ProjectileSimLoader();

 private:
  static void SetUpProjectile(ProjectileEntity& projectile, const ProjectileShot& shot);

  EventObservers events_;
};

}  // namespace Vantor
