#pragma once

#include "entities/system.h"

namespace Vantor {

/// Rotates living entities in the simulation. They must have a `RotationSimComponent`.
class RotationSimSystem final : public SimSystem {
 public:
  RotationSimSystem() : SimSystem(SystemId::RotationSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

/// Rotates the visible models.
class RotationViewSystem final : public ViewSystem {
 public:
  RotationViewSystem() : ViewSystem(SystemId::RotationView) {}

 private:
  void OnSystemViewFrameTime(float dt, Entity& entity) override;
};

}  // namespace Vantor
