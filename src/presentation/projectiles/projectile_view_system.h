#pragma once

#include "entities/system.h"
#include "game/event_observers.h"

namespace Vantor {

/// Moves the shots on the screen, and notifies them of the client simulation's events.
class ProjectileViewSystem final : public ViewSystem {
 public:
  ProjectileViewSystem();

 private:
  void OnSystemViewFrameTime(float dt, Entity& entity) override;

  EventObservers events_;
};

}  // namespace Vantor
