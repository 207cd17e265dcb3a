#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "core/vantor.h"
#include "platform/realtime/echo.h"

namespace Vantor {

/// Measures the round trip to a server: the average of a few echoes, one after the other.
class PingService {
 public:
  static constexpr int MAX_PINGS = 10;

  /// `callback` gets milliseconds. Replaces a running measurement, whose callback is not called.
  void PingServer(std::string ping_ip, std::function<void(float)> callback, int num_pings);
  /// To be called once a frame.
  void Update();
  bool IsPingInProgress() const { return ping_.has_value(); }
  /// Whether an echo is still under way, so that `Update` would do nothing.
  bool IsPingUnanswered() { return ping_ && !ping_->IsDone(); }

 private:
  std::string ping_ip_;
  std::optional<Echo> ping_;
  std::function<void(float)> ping_callback_;
  int pings_remaining_ = 0;
  int pings_total_ = 1;
  int ping_total_time_ = 0;
};

}  // namespace Vantor
