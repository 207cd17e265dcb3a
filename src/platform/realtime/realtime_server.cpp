/*
 * Serves one port over both TCP and UDP. The constructor pairs the two hosts, puts a disturbing
 * network in front of the datagram host if asked to, and retries when a port the system picked
 * fits only one of them. Serve then polls both hosts into one callback and flushes the replies.
 */
#include "platform/realtime/realtime_server.h"

#include "platform/realtime/host_lookup.h"

namespace Pellix::inline Platform {

RealtimeServer::RealtimeServer(const std::string& address, int port, const RealtimeOptions& options,
                               const Disturbance& network) {
  constexpr int kAttempts = 10;
  for (int attempt = 1; !datagrams_; attempt++) {
    try {
      Listen(address, port, options, network);
    } catch (const NetworkError&) {
      // The port that was free for streams may be in use for datagrams.
      if (port != 0 || attempt == kAttempts) throw;
      // Set already if only the disturbing network failed to start; left set, it would end the
      // loop.
      datagrams_.reset();
    }
  }
}

void RealtimeServer::Listen(const std::string& address, int port, const RealtimeOptions& options,
                            const Disturbance& network) {
  const bool is_disturbed = !network.IsNone();
  streams_ = RealtimeHost::Listen(RealtimeProtocol::Tcp, address, port, options);
  datagrams_ =
      RealtimeHost::Listen(RealtimeProtocol::Udp, address, is_disturbed ? 0 : GetPort(), options);
  if (is_disturbed) network_.emplace(address, GetPort(), GetDirectPort(), network);
}

void RealtimeServer::Serve(int max_ms, const std::function<void(const RealtimeEvent&)>& on_event) {
  constexpr int kMaxEvents = 1000;
  RealtimeHost::Wait({datagrams_.get(), streams_.get()}, has_more_ ? 0 : max_ms);
  has_more_ = false;
  for (RealtimeHost* host : {datagrams_.get(), streams_.get()}) {
    RealtimeEvent event;
    int count = 0;
    for (; count < kMaxEvents && host->Poll(event); count++) on_event(event);
    // Reaching the limit may mean that more events are queued, so the next call does not wait.
    has_more_ |= count == kMaxEvents;
  }
  // `on_event` may have queued messages on either host.
  datagrams_->Flush();
  streams_->Flush();
}

}  // namespace Pellix::inline Platform
