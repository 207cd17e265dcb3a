#pragma once

#include "entities/system.h"

namespace Vantor {

/// Gives the main camera the position of the followed entity's model in each frame.
class PlayerCameraSystem final : public ViewSystem {
 public:
  PlayerCameraSystem() : ViewSystem(SystemId::PlayerCamera) {}

 private:
  void OnSystemViewFrameTime(float dt, Entity& entity) override;
};

}  // namespace Vantor
