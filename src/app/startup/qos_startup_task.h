#pragma once

#include <string>
#include <vector>

#include "core/startup/startup_task.h"
#include "core/vantor.h"
#include "platform/realtime/realtime_host.h"
#include "platform/system/clock.h"
#include "platform/system/lifetime.h"

namespace Vantor {

/// Finds the nearest region of the relay. The start continues meanwhile.
class QosStartupTask final : public StartupTask, public IAsyncStartupTask {
 public:
  bool OnStart() override;
  /// Also true once the start should wait no longer.
  bool IsDone() const override;
  void Complete() override;

 private:
  void StartProbe(RealtimeProtocol protocol);
  void PingNextRegion();

  RealtimeProtocol protocol_ = RealtimeProtocol::Udp;
  Stopwatch since_start_;
  std::vector<std::string> regions_;
  /// Pings to the first regions, as far as they have answered.
  std::vector<float> pings_;
  bool is_done_ = false;
  Lifetime lifetime_;
};

}  // namespace Vantor
