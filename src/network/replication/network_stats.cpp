/*
 * Adds up message sizes per direction and type, and turns the sums into one log line whenever the
 * timer runs out.
 */
#include "network/replication/network_stats.h"

#include "core/logging/debug.h"
#include "network/replication/network_server.h"
#include "network/wire/network_reader.h"

namespace Vantor {

void NetworkStats::IncrementStat(NetworkDirection direction, std::span<const uint8_t> message) {
  if (!Debug::IsEnabled(LogChannel::Bandwidth)) return;
  // The type follows the first two bytes of the header, so a message must hold at least four
  // bytes.
  const MsgType type{NetworkReader(message.subspan(2)).Read<int16_t>()};
  stats_[{direction, type}] += static_cast<int64_t>(message.size());
}

void NetworkStats::NewProfilerTick(float dt, const NetworkServer* server) {
  if (!Debug::IsEnabled(LogChannel::Bandwidth)) return;
  timer_ -= dt;
  if (timer_ > 0) return;
  // The overshoot is dropped: with frames of 0.3 seconds, a report is due every 17 frames, or 5.1
  // seconds.
  timer_ = REPORT_INTERVAL;
  if (!stats_.empty()) Debug::LogInfo(Report(server));
}

std::string NetworkStats::Report(const NetworkServer* server) {
  std::string text = "[Bandwidth] { ";
  // The exchange empties the counters, so each report covers only the time since the previous one.
  for (const auto& [stat, bytes] : std::exchange(stats_, {})) {
    text += Format("\"{0}_{1}\": {2}, ", stat.first, stat.second, bytes);
  }
  if (server) {
    const NetworkTraffic in = server->GetStatsIn();
    const NetworkTraffic out = server->GetStatsOut();
    text += Format(" \"serverMsgsIn\": {0}, \"serverBytesIn\": {1},", in.Messages, in.Bytes);
    text += Format(" \"serverMsgsOut\": {0}, \"serverBytesOut\": {1} ", out.Messages, out.Bytes);
  }
  return text + "}";
}

}  // namespace Vantor
