#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/startup/startup_task.h"
#include "core/vantor.h"
#include "platform/realtime/realtime_host.h"

namespace Vantor {

/// Finds the nearest region of the relay. The start goes on once their names are known; how far
/// away they are is measured meanwhile.
class QosStartupTask final : public StartupTask,
                             public IAsyncStartupTask,
                             public std::enable_shared_from_this<QosStartupTask> {
 public:
  bool OnStart() override;
  bool OnProgress(float dt) override;
  bool IsDone() const override { return is_done_; }
  void Complete() override;

 private:
  enum class Outcome { None, Found, Failed };

  void StartProbe(RealtimeProtocol protocol);
  void PingNextRegion();

  RealtimeProtocol protocol_ = RealtimeProtocol::Udp;
  Outcome outcome_ = Outcome::None;
  std::vector<std::string> regions_;
  /// Of the first regions, as far as they have answered.
  std::vector<float> pings_;
  bool is_done_ = false;
};

}  // namespace Vantor
