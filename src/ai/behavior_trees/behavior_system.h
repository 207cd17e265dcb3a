#pragma once

#include "entities/system.h"
#include "game/event_observers.h"

namespace Vantor {

/// Ticks the trees of living characters until the battle is decided.
class BehaviorSystem final : public SimSystem {
 public:
  BehaviorSystem() : SimSystem(SystemId::Behavior) {}

 private:
  void OnSystemRegistered() override;
  void OnSystemUnregistered() override { events_.Clear(); }
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
  void AddState(StateHash& hash) const override;

  EventObservers events_;
  bool is_paused_ = false;
};

}  // namespace Vantor
