#include "network/replication/network_stats.h"

#include "core/logging/debug.h"
#include "network/wire/network_reader.h"

namespace Vantor {

void NetworkStats::IncrementStat(NetworkDirection direction, std::span<const uint8_t> message) {
  if (!Debug::IsEnabled(LogChannel::Bandwidth)) return;
  const auto type = NetworkReader(message.subspan(2)).Read<int16_t>();
  stats_[{direction, type}] += static_cast<int64_t>(message.size());
}

void NetworkStats::NewProfilerTick(float dt) {
  if (!Debug::IsEnabled(LogChannel::Bandwidth)) return;
  timer_ -= dt;
  if (timer_ > 0) return;
  timer_ = REPORT_INTERVAL;
  if (!stats_.empty()) Debug::LogInfo(Report());
}

std::string NetworkStats::Report() {
  std::string text = "[Bandwidth] { ";
  for (const auto& [stat, bytes] : std::exchange(stats_, {})) {
    text += Format("\"{0}_{1}\": {2}, ", stat.first, int{stat.second}, bytes);
  }
  return text + "}";
}

}  // namespace Vantor
