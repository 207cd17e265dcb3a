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

/// How many bytes of which messages come and go. It counts only while the log's channel `Bandwidth`
/// is on, which then gets a report every few seconds.
class NetworkStats {
 public:
  static constexpr float REPORT_INTERVAL = 5;

  /// `message`: one, with its header.
  void IncrementStat(NetworkDirection direction, std::span<const uint8_t> message);
  /// Once a frame, in seconds. `server`: this process's, if it has one.
  void NewProfilerTick(float dt, const NetworkServer* server);

 private:
  std::string Report(const NetworkServer* server);

  std::map<std::pair<NetworkDirection, MsgType>, int64_t> stats_;
  float timer_ = REPORT_INTERVAL;
};

}  // namespace Vantor
