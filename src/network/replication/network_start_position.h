/*
 * Adds its scene object to the current manager's start positions on waking and takes it out when
 * destroyed, so that players are not placed at a removed object.
 */
#pragma once

#include "network/replication/network_manager.h"
#include "platform/blueprints/component_types.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// Marks a start position of players in a scene.
class NetworkStartPosition final : public CopyableComponent<NetworkStartPosition> {
 public:
  static void Register() {
    ComponentType::Register<NetworkStartPosition>("NetworkStartPosition", {});
  }

 protected:
  void OnWake() override {
    // Without a current manager, the position is not registered.
    if (auto* manager = NetworkManager::GetCurrent()) manager->RegisterStartPosition(GetObject());
  }
  void OnDestroyed() override {
    if (auto* manager = NetworkManager::GetCurrent()) manager->UnRegisterStartPosition(GetObject());
  }
};

}  // namespace Vantor
