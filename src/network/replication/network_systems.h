#pragma once

#include "entities/system.h"
#include "game/game_utils.h"
#include "network/replication/network_component.h"

namespace Vantor {

/// Updates the network behaviours of all entities in each simulation step. This system runs after
/// all others, so that it notices their changes in the same step.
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

/// Calls `NetworkBehavior::Update` in each frame, for instance to send the player's attacks.
class NetworkTrueSystem final : public TrueSystem {
 public:
  NetworkTrueSystem() : TrueSystem(SystemId::NetworkTrue) {}

 private:
  void OnSystemTrueFrameTime(float, Entity& entity) override {
    if (auto* network = entity.Get<NetworkComponent>()) network->Update();
  }
};

}  // namespace Vantor
