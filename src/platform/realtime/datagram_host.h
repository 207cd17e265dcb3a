#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "platform/realtime/host_lookup.h"
#include "platform/realtime/realtime_host.h"
#include "platform/system/clock.h"

struct _ENetEvent;   // NOLINT(bugprone-reserved-identifier)
struct _ENetHost;    // NOLINT(bugprone-reserved-identifier)
struct _ENetPacket;  // NOLINT(bugprone-reserved-identifier)
struct _ENetPeer;    // NOLINT(bugprone-reserved-identifier)

namespace Pellix::inline Platform {

/// Exchanges messages over UDP. The library ENet resends lost reliable messages, keeps their order
/// and measures the round trips.
class DatagramHost final : public RealtimeHost {
 public:
  /// Listens for clients.
  DatagramHost(const std::string& address, int port, const RealtimeOptions& options);
  /// Connects to a server.
  DatagramHost(const std::string& server, const RealtimeOptions& options);
  ~DatagramHost() override;

  bool Poll(RealtimeEvent& event) override;
  void Flush() override;
  int GetPort() const override;
  int64_t GetBytesIn() const override;
  int64_t GetBytesOut() const override;

 private:
  class Line;

  int GetSocket() const override;
  void Open(const sockaddr_in* address, size_t max_connections);
  void BeginToConnect(const sockaddr_in& server);
  /// Has ENet resend messages that were not acknowledged in time. Returns a connection that has
  /// timed out, or null.
  Line* CheckLines();
  void OnConnected(Line& line, _ENetPeer* peer);
  /// Closes a connection without notifying the peer.
  static void Drop(Line& line);
  static int Intercept(_ENetHost* host, _ENetEvent* event);
  /// Called for received datagrams. For a new request to connect, drops a half-open connection if
  /// no slot is free, or if the sender's address has too many of them.
  void LimitHalfOpenConnections();

  const RealtimeOptions options_;
  std::optional<HostLookup> lookup_;
  struct Closer {
    void operator()(_ENetHost* host) const;
    void operator()(_ENetPacket* packet) const;
  };
  std::unique_ptr<_ENetHost, Closer> host_;
  /// Holds the message of the last event.
  std::unique_ptr<_ENetPacket, Closer> packet_;
  /// The connections, each at the index of its ENet peer.
  std::vector<Line> lines_;
  uint64_t last_number_ = 0;
  /// A surplus connection, which the next `Poll` drops; else null.
  Line* displaced_ = nullptr;
  /// Index from which to look for the next half-open connection to drop.
  size_t next_half_open_ = 0;
  uint32_t next_check_ = 0;
  SleepWatch sleep_;
  /// Set after reading events from the socket. Once they are handed out, `Poll` clears this instead
  /// of reading again.
  bool has_served_ = false;
};

}  // namespace Pellix::inline Platform
