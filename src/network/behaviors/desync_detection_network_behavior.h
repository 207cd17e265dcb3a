#pragma once

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Reports to the server that a character's position or state on the player's device differs from
/// the server's. The server logs the first report of each player, together with the latest events
/// of the server's simulation.
class DesyncDetectionNetworkBehavior final
    : public DeclaredBehavior<DesyncDetectionNetworkBehavior> {
 public:
  static constexpr auto GetCalls() {
    return std::tuple{NetworkCall<&DesyncDetectionNetworkBehavior::CmdDesyncDetection>{
        NetworkInvokeType::Command, "DESYNC_DETECTION_COMMAND"}};
  }

  /// Sends a report from this client to the server. `net_id`: the id of the character that differs,
  /// which needn't be the player's.
  static void Report(InstanceId net_id, bool is_position_desynced, bool is_active_desynced);

 private:
  /// `ping`: the client's round-trip time to the relay server, in milliseconds.
  void CmdDesyncDetection(InstanceId net_id, bool is_position_desynced, bool is_active_desynced,
                          int32_t ping);
};

}  // namespace Vantor
