#pragma once

#include "entities/system.h"

namespace Vantor {

/// Tells the main camera in each frame where the model of its entity stands.
class PlayerCameraSystem final : public ViewSystem {
 public:
  PlayerCameraSystem() : ViewSystem(SystemId::PlayerCamera) {}

 private:
  void OnSystemViewFrameTime(float dt, Entity& entity) override;
};

}  // namespace Vantor
