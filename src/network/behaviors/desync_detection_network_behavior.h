#pragma once

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Reports to the server that a character's position or state differs on the player's device. The
/// server logs the first report of each player, with its own latest events.
class DesyncDetectionNetworkBehavior final
    : public DeclaredBehavior<DesyncDetectionNetworkBehavior> {
 public:
  static constexpr auto GetCalls() {
    return std::tuple{NetworkCall<&DesyncDetectionNetworkBehavior::CmdDesyncDetection>{
        NetworkInvokeType::Command, "DESYNC_DETECTION_COMMAND"}};
  }

  /// On a device, of whichever character.
  static void Report(InstanceId net_id, bool is_position_desynced, bool is_active_desynced);

 private:
  /// `ping`: milliseconds.
  void CmdDesyncDetection(InstanceId net_id, bool is_position_desynced, bool is_active_desynced,
                          int32_t ping);
};

}  // namespace Vantor
