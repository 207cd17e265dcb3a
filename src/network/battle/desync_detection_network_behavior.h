#pragma once

#include "network/replication/declared_behavior.h"

namespace Vantor {

/// Lets the server know that a device has its player's character somewhere else, or in another
/// state. The server logs the first report of each player, with what has happened there lately.
class DesyncDetectionNetworkBehavior final
    : public DeclaredBehavior<DesyncDetectionNetworkBehavior> {
 public:
  static constexpr auto GetCalls() {
    return std::tuple{NetworkCall<&DesyncDetectionNetworkBehavior::CmdDesyncDetection>{
        NetworkInvokeType::Command, "DESYNC_DETECTION_COMMAND"}};
  }

  /// On a device. Nothing happens for the characters of others.
  void Report(bool is_position_desynced, bool is_active_desynced);

 private:
  /// `ping`: milliseconds.
  void CmdDesyncDetection(InstanceId net_id, bool is_position_desynced, bool is_active_desynced,
                          int32_t ping);
};

}  // namespace Vantor
