#pragma once

#include "network/replication/network_manager.h"

namespace Vantor {

/// Creates and destroys the entities that the peers of a battle share.
class EntityNetworkManager : public NetworkManager {
 public:
  Entity* Instantiate(bool on_server, const NetworkBlueprint& blueprint, const Vector3& position,
                      const Quaternion& rotation) override;
  void Destroy(bool on_server, Entity& entity) override;
  std::optional<NetworkBlueprint> GetBlueprint(const NetworkHash& asset_id) override;
};

}  // namespace Vantor
