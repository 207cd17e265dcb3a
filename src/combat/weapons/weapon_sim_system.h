#pragma once

#include "entities/system.h"
#include "game/event_observers.h"

namespace Vantor {

/// Updates the stances and weapons of living entities, and cancels attacks, for instance if the
/// attacker dies or lowers its weapon. Entities must have a stance component.
class WeaponSimSystem final : public SimSystem {
 public:
  WeaponSimSystem() : SimSystem(SystemId::WeaponSim) {}

 private:
  void OnSystemRegistered() override;
  void OnSystemUnregistered() override { events_.Clear(); }
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;

  EventObservers events_;
};

}  // namespace Vantor
