#pragma once

#include <optional>
#include <vector>

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Replicates the path of a character that moves freely, not along the links between the map's
/// nodes. Each device begins the path at the character's position in its own simulation.
class MovementNetworkBehavior final : public DeclaredBehavior<MovementNetworkBehavior> {
 public:
  static constexpr auto GetCalls() {
    using Self = MovementNetworkBehavior;
    return std::tuple{NetworkCall<&Self::CmdMove>{NetworkInvokeType::Command, "MOVE_COMMAND"},
                      NetworkCall<&Self::RpcMove>{NetworkInvokeType::ClientRpc, "MOVE_RPC"}};
  }

  void Update() override;
  void FixedUpdate(float dt) override;

 private:
  struct Way {
    Vector3 Destination;
    std::vector<Vector3> Waypoints;
  };

  void CmdMove(Vector3 destination, std::vector<Vector3> waypoints);
  void RpcMove(Vector3 destination, std::vector<Vector3> waypoints);

  std::optional<Way> pending_;
};

}  // namespace Vantor
