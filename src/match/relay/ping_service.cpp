#include "match/relay/ping_service.h"

#include <algorithm>
#include <utility>

#include "core/logging/debug.h"

namespace Vantor {

void PingService::PingServer(std::string ping_ip, std::function<void(float)> callback,
                             int num_pings) {
  if (ping_) Debug::LogWarning("Reseting using new ping callback.");
  ping_ip_ = std::move(ping_ip);
  ping_callback_ = std::move(callback);
  pings_remaining_ = pings_total_ = std::clamp(num_pings, 1, MAX_PINGS);
  ping_total_time_ = 0;
  ping_.emplace(ping_ip_);
}

void PingService::Update() {
  if (!ping_ || !ping_->IsDone()) return;
  ping_total_time_ += ping_->GetTimeMs();
  ping_.reset();
  if (--pings_remaining_ > 0) {
    ping_.emplace(ping_ip_);
    return;
  }
  // The callback may start the next measurement.
  const auto callback = std::exchange(ping_callback_, nullptr);
  if (callback) callback(static_cast<float>(ping_total_time_) / static_cast<float>(pings_total_));
}

}  // namespace Vantor
