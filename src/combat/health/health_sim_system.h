#pragma once

#include "entities/system.h"

namespace Vantor {

/// Updates timed invulnerability, and sends one event for each death.
class HealthSimSystem final : public SimSystem {
 public:
  HealthSimSystem() : SimSystem(SystemId::HealthSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

}  // namespace Vantor
