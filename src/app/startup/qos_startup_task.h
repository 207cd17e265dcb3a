#pragma once

#include <string>
#include <vector>

#include "core/startup/startup_task.h"
#include "core/vantor.h"
#include "platform/realtime/realtime_host.h"
#include "platform/system/clock.h"
#include "platform/system/lifetime.h"

namespace Vantor {

/// Finds the relay's region with the lowest ping. The start-up continues meanwhile.
class QosStartupTask final : public StartupTask, public IAsyncStartupTask {
 public:
  bool OnStart() override;
  /// Also true after a timeout, so that the start-up does not wait for ever.
  bool IsDone() const override;
  void Complete() override;

 private:
  void StartProbe(RealtimeProtocol protocol);
  void PingNextRegion();

  RealtimeProtocol protocol_ = RealtimeProtocol::Udp;
  Stopwatch since_start_;
  std::vector<std::string> regions_;
  /// The pings measured so far, in the order of `regions_`.
  std::vector<float> pings_;
  bool is_done_ = false;
  Lifetime lifetime_;
};

}  // namespace Vantor
