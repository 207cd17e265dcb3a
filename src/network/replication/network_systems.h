#pragma once

#include "entities/system.h"
#include "game/game_utils.h"
#include "network/replication/network_component.h"

namespace Vantor {

/// Steps the network behaviours. The last system of a simulation, so that changes by the others are
/// sent in the same step.
class NetworkSimSystem final : public SimSystem {
 public:
  NetworkSimSystem() : SimSystem(SystemId::NetworkSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override {
    if (auto* network = entity.Get<NetworkComponent>()) {
      network->FixedUpdate(static_cast<float>(dt) * GameUtils::MS_TO_S);
    }
  }
};

/// Lets peers know in each frame what the player of this device does.
class NetworkTrueSystem final : public TrueSystem {
 public:
  NetworkTrueSystem() : TrueSystem(SystemId::NetworkTrue) {}

 private:
  void OnSystemTrueFrameTime(float, Entity& entity) override {
    if (auto* network = entity.Get<NetworkComponent>()) network->Update();
  }
};

}  // namespace Vantor
