/*
 * Chooses the transport behind the common interface: a `StreamHost` for TCP, otherwise a
 * `DatagramHost`. Callers see just a `RealtimeHost`, whichever protocol they pass.
 */
#include "platform/realtime/realtime_host.h"

#include <poll.h>

#include <vector>

#include "platform/realtime/datagram_host.h"
#include "platform/realtime/stream_host.h"

namespace Pellix::inline Platform {

std::unique_ptr<RealtimeHost> RealtimeHost::Listen(RealtimeProtocol protocol,
                                                   const std::string& address, int port,
                                                   const RealtimeOptions& options) {
  if (protocol == RealtimeProtocol::Tcp) {
    return std::make_unique<StreamHost>(address, port, options);
  }
  return std::make_unique<DatagramHost>(address, port, options);
}

std::unique_ptr<RealtimeHost> RealtimeHost::Connect(RealtimeProtocol protocol,
                                                    const std::string& server,
                                                    const RealtimeOptions& options) {
  if (protocol == RealtimeProtocol::Tcp) return std::make_unique<StreamHost>(server, options);
  return std::make_unique<DatagramHost>(server, options);
}

// Collects one socket per non-null host and sleeps in `poll` until one is readable. Without hosts
// it just sleeps for `max_ms`. The result is dropped, so a caller can't tell an arrival from a
// time-out and has to poll its hosts either way.
void RealtimeHost::Wait(std::initializer_list<RealtimeHost*> hosts, int max_ms) {
  std::vector<pollfd> sockets;
  for (const RealtimeHost* host : hosts) {
    if (host) sockets.push_back({host->GetSocket(), POLLIN, 0});
  }
  poll(sockets.data(), sockets.size(), max_ms);
}

}  // namespace Pellix::inline Platform
