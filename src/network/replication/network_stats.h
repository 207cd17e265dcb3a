#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <utility>

#include "platform/text/enum_table.h"

namespace Vantor {

class NetworkServer;
enum class MsgType : int32_t;

PELLIX_ENUM(NetworkDirection, Incoming, Outgoing);

/// Counts the received and sent bytes for each type of message, and logs a report every few
/// seconds. Only active while the log's channel `Bandwidth` is enabled.
class NetworkStats {
 public:
  static constexpr float REPORT_INTERVAL = 5;

  /// `message`: a single message with its header.
  void IncrementStat(NetworkDirection direction, std::span<const uint8_t> message);
  /// Writes the report when it is due. Call this once per frame. `dt` is in seconds. `server`: the
  /// server of this process; may be null.
  void NewProfilerTick(float dt, const NetworkServer* server);

 private:
  std::string Report(const NetworkServer* server);

  std::map<std::pair<NetworkDirection, MsgType>, int64_t> stats_;
  float timer_ = REPORT_INTERVAL;
};

}  // namespace Vantor
