#pragma once

#include "entities/system.h"
#include "game/event_observers.h"

namespace Vantor {

/// Moves bodies. Entities need a location and a movement component.
class MovementSimSystem final : public SimSystem {
 public:
  MovementSimSystem() : SimSystem(SystemId::MovementSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

/// Moves the bodies on the screen until the mission's time is over.
class MovementViewSystem final : public ViewSystem {
 public:
  MovementViewSystem();

 private:
  void OnSystemViewFrameTime(float dt, Entity& entity) override;

  bool is_paused_ = false;
  EventObservers events_;
};

/// Puts bodies on the screen exactly where they are in the simulation; for automated tests, in the
/// place of `MovementViewSystem`.
class AutomationMovementViewSystem final : public ViewSystem {
 public:
  AutomationMovementViewSystem() : ViewSystem(SystemId::MovementView) {}

 private:
  void OnSystemViewFrameTime(float dt, Entity& entity) override;
};

}  // namespace Vantor
