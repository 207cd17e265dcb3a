#pragma once

#include "entities/system.h"

namespace Vantor {

/// Updates timed invulnerability, and sends the death events.
class HealthSimSystem final : public SimSystem {
 public:
  HealthSimSystem() : SimSystem(SystemId::HealthSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

}  // namespace Vantor
