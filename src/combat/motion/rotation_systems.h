#pragma once

#include "entities/system.h"

namespace Vantor {

/// Turns bodies that live. Entities need a `RotationSimComponent`.
class RotationSimSystem final : public SimSystem {
 public:
  RotationSimSystem() : SimSystem(SystemId::RotationSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

/// Turns their models.
class RotationViewSystem final : public ViewSystem {
 public:
  RotationViewSystem() : ViewSystem(SystemId::RotationView) {}

 private:
  void OnSystemViewFrameTime(float dt, Entity& entity) override;
};

}  // namespace Vantor
