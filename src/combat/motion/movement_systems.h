#pragma once

#include "entities/system.h"
#include "game/event_observers.h"

namespace Vantor {

/// Moves entities in the simulation. They must have a location and a movement component.
class MovementSimSystem final : public SimSystem {
 public:
  MovementSimSystem() : SimSystem(SystemId::MovementSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

/// Moves the visible models until `EventId::MissionEndTimerExpired`.
class MovementViewSystem final : public ViewSystem {
 public:
  MovementViewSystem();

 private:
  void OnSystemViewFrameTime(float dt, Entity& entity) override;

  bool is_paused_ = false;
  EventObservers events_;
};

/// A replacement for `MovementViewSystem` that the game doesn't use. Places the models exactly at
/// the positions of the simulation, without interpolation.
class AutomationMovementViewSystem final : public ViewSystem {
 public:
  AutomationMovementViewSystem() : ViewSystem(SystemId::MovementView) {}

 private:
  void OnSystemViewFrameTime(float dt, Entity& entity) override;
};

}  // namespace Vantor
