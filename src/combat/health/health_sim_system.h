#pragma once

#include "entities/system.h"

namespace Vantor {

/// Ends timed invulnerability, and sends an event for each death once, until the mission has ended.
class HealthSimSystem final : public SimSystem {
 public:
  HealthSimSystem() : SimSystem(SystemId::HealthSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

}  // namespace Vantor
