#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "platform/realtime/bad_network.h"
#include "platform/realtime/realtime_host.h"

namespace Pellix::inline Platform {

/// One port on which a service accepts clients over datagrams and over streams. For one thread at a
/// time.
class RealtimeServer {
 public:
  /// Port 0 selects one that is free for TCP and UDP. `network`: disturbs the datagrams of that
  /// port. Throws `NetworkError`.
  RealtimeServer(const std::string& address, int port, const RealtimeOptions& options,
                 const Disturbance& network = {});

  int GetPort() const { return streams_->GetPort(); }
  /// A port for datagrams that bypasses the disturbances.
  int GetDirectPort() const { return datagrams_->GetPort(); }

  /// Waits for `max_ms` at most, hands out the received events, and sends the replies. Under load
  /// it returns soon and handles the rest at the next call.
  void Serve(int max_ms, const std::function<void(const RealtimeEvent&)>& on_event);

 private:
  void Listen(const std::string& address, int port, const RealtimeOptions& options,
              const Disturbance& network);

  std::unique_ptr<RealtimeHost> datagrams_;
  std::unique_ptr<RealtimeHost> streams_;
  std::optional<BadNetwork> network_;
  bool has_more_ = false;
};

}  // namespace Pellix::inline Platform
