#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <utility>

#include "platform/text/enum_table.h"

namespace Vantor {

PELLIX_ENUM(NetworkDirection, Incoming, Outgoing);

/// How many bytes of which messages come and go. It counts only while the log's channel `Bandwidth`
/// is on, which then gets a report every few seconds.
class NetworkStats {
 public:
  static constexpr float REPORT_INTERVAL = 5;

  /// `message`: one, with its header.
  void IncrementStat(NetworkDirection direction, std::span<const uint8_t> message);
  /// Once a frame, in seconds.
  void NewProfilerTick(float dt);

 private:
  std::string Report();

  /// By the message's type.
  std::map<std::pair<NetworkDirection, int16_t>, int64_t> stats_;
  float timer_ = REPORT_INTERVAL;
};

}  // namespace Vantor
