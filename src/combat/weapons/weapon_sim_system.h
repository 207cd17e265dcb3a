#pragma once

#include "entities/system.h"
#include "game/event_observers.h"

namespace Vantor {

/// Steps the stances and weapons of the living, and stops the attack of whoever dies or lowers the
/// weapon. Entities need both components.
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
