#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <limits>
#include <memory>
#include <string>

#include "platform/system/bytes.h"

namespace Pellix::inline Platform {

/// How messages are transported. TCP is for networks that block UDP.
enum class RealtimeProtocol { Udp, Tcp };

/// This side of a connection between two processes. Owned by its `RealtimeHost`, which destroys or
/// reuses it after the event `Closed` or `Lost`.
class RealtimeConnection {
 public:
  virtual ~RealtimeConnection() = default;

  /// Reliable messages arrive in their order. Unreliable ones can be lost, but arrive neither twice
  /// nor after a newer one. The two kinds may overtake each other. Nothing is sent before the host
  /// is polled or flushed; messages on a closed connection are dropped.
  virtual void Send(ByteView message, bool is_reliable) = 0;
  /// Reliable messages that were sent before still arrive, unless the host is destroyed first.
  virtual void Close() = 0;
  /// Over UDP a moving average, over TCP the last measurement.
  virtual int GetRoundTripMs() const = 0;
  /// The peer's address, such as "192.0.2.1:5055".
  virtual std::string GetAddress() const = 0;

  /// Set by a service once the client has identified itself. See `RealtimeOptions::MaxStrangers`.
  bool IsTrusted = false;
};

enum class RealtimeEventKind {
  Opened,
  Received,
  /// One of the two sides has closed the connection. This or `Lost` is a connection's last event.
  Closed,
  /// The connection has timed out, failed or been dropped, or was never established.
  Lost,
};

struct RealtimeEvent {
  RealtimeEventKind Kind = RealtimeEventKind::Received;
  RealtimeConnection* Connection = nullptr;
  /// Valid until the host is polled again.
  ByteView Message = {};
  /// Whether `Message` was sent as a reliable one.
  bool IsReliable = true;
};

struct RealtimeOptions {
  /// A connection is lost after this long without a sign of life.
  int TimeoutMs = 10'000;
  /// A new connection is lost after this long without a first answer.
  int ConnectTimeoutMs = 5'000;
  /// Only for UDP: how often a message must have been sent in vain before the connection times out.
  int SendAttempts = 7;
  size_t MaxConnections = 64;
  /// How many untrusted connections one address may have. A further one replaces the oldest of
  /// them, so that clients that never log in keep nobody out.
  size_t MaxStrangers = std::numeric_limits<size_t>::max();
  /// A peer that sends a longer message is disconnected.
  size_t MaxMessageBytes = 32 << 10;
  /// Only for TCP: a peer that leaves more data unread is disconnected.
  size_t MaxWaitingBytes = 1 << 20;
};

/// A client's connection to its server, or a server's connections to its clients. For one thread at
/// a time. The destructor notifies the peers.
class RealtimeHost {
 public:
  /// Accepts clients on `port`, or on a free one if that is 0. Throws `NetworkError`.
  static std::unique_ptr<RealtimeHost> Listen(RealtimeProtocol protocol, const std::string& address,
                                              int port, const RealtimeOptions& options = {});
  /// Begins to connect; the outcome is an event. `server` is "host:port".
  static std::unique_ptr<RealtimeHost> Connect(RealtimeProtocol protocol, const std::string& server,
                                               const RealtimeOptions& options = {});
  virtual ~RealtimeHost() = default;

  /// Sets `event` to the next event; false if there is none. Also sends and receives. Never blocks.
  virtual bool Poll(RealtimeEvent& event) = 0;
  /// Sends the queued messages now, instead of in the next `Poll`.
  virtual void Flush() = 0;

  virtual int GetPort() const = 0;
  /// The size of all received packets.
  virtual int64_t GetBytesIn() const = 0;
  /// The size of all sent packets, except replies to an `Echo`.
  virtual int64_t GetBytesOut() const = 0;

  /// Blocks until something happens on a host's sockets, or for `max_ms`. Ignores null hosts.
  static void Wait(std::initializer_list<RealtimeHost*> hosts, int max_ms);

 protected:
  /// Readable when something has arrived.
  virtual int GetSocket() const = 0;
};

}  // namespace Pellix::inline Platform
