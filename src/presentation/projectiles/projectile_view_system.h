#pragma once

#include "entities/system.h"
#include "game/event_observers.h"

namespace Vantor {

/// Flies the shots on the screen, and tells them what the client's simulation has decided.
class ProjectileViewSystem final : public ViewSystem {
 public:
  ProjectileViewSystem();

 private:
  void OnSystemViewFrameTime(float dt, Entity& entity) override;

  EventObservers events_;
};

}  // namespace Vantor
