#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <limits>
#include <memory>
#include <string>

#include "platform/system/bytes.h"

namespace Pellix::inline Platform {

/// How messages travel. Both carry the same.
enum class RealtimeProtocol { Udp, Tcp };

/// This side of a connection between two processes. Its host owns it, and destroys it after the
/// event `Closed` or `Lost`.
class RealtimeConnection {
 public:
  virtual ~RealtimeConnection() = default;

  /// Reliable messages arrive in their order. Others can be lost, but come neither twice nor after
  /// a newer one. One kind may overtake the other. Nothing leaves before the host is polled or
  /// flushed; what is sent on a closed line is dropped.
  virtual void Send(ByteView message, bool is_reliable) = 0;
  /// Reliable messages that were sent before still arrive.
  virtual void Close() = 0;
  /// In milliseconds; of the last seconds, smoothed.
  virtual int GetRoundTripMs() const = 0;
  /// "192.0.2.1:5055": the other end.
  virtual std::string GetAddress() const = 0;

  /// For a service to set once it knows who is there. See `RealtimeOptions::MaxStrangers`.
  bool IsTrusted = false;
};

enum class RealtimeEventKind {
  Opened,
  Received,
  /// By either side. The last event of a connection, as `Lost` is.
  Closed,
  /// Nothing was heard for too long, or there was never an answer.
  Lost,
};

struct RealtimeEvent {
  RealtimeEventKind Kind = RealtimeEventKind::Received;
  RealtimeConnection* Connection = nullptr;
  /// Lent until the host is polled again.
  ByteView Message = {};
  /// As its sender has sent it.
  bool IsReliable = true;
};

struct RealtimeOptions {
  /// After so long without a sign of life a connection is lost.
  int TimeoutMs = 10'000;
  /// The same for the first answer.
  int ConnectTimeoutMs = 5'000;
  /// How often a datagram is sent before the time-out may count.
  int SendAttempts = 7;
  size_t MaxConnections = 64;
  /// How many untrusted connections one address may have. A further one replaces the oldest of
  /// them, so that clients that never log in keep nobody out.
  size_t MaxStrangers = std::numeric_limits<size_t>::max();
  /// A peer that sends a longer one is disconnected.
  size_t MaxMessageBytes = 32 << 10;
  /// A peer with more unread data than that is disconnected. For streams.
  size_t MaxWaitingBytes = 1 << 20;
};

/// The connections of one socket: those of a client to one server, or those of a server to all its
/// clients. For one thread at a time. The destructor notifies the peers.
class RealtimeHost {
 public:
  /// Waits for clients. Port 0 takes a free one. Throws `NetworkError`.
  static std::unique_ptr<RealtimeHost> Listen(RealtimeProtocol protocol, const std::string& address,
                                              int port, const RealtimeOptions& options = {});
  /// Begins to connect; the outcome is an event. `server` is "host:port".
  static std::unique_ptr<RealtimeHost> Connect(RealtimeProtocol protocol, const std::string& server,
                                               const RealtimeOptions& options = {});
  virtual ~RealtimeHost() = default;

  /// Sends what is due, receives, and hands out one event. False if there is none. Never blocks.
  virtual bool Poll(RealtimeEvent& event) = 0;
  /// Sends what is due.
  virtual void Flush() = 0;

  virtual int GetPort() const = 0;
  /// Of all packets, in either direction.
  virtual int64_t GetBytesIn() const = 0;
  virtual int64_t GetBytesOut() const = 0;

  /// Returns when one of them has an event, or after `max_ms`. For a thread that does nothing else.
  /// Null hosts are ignored.
  static void Wait(std::initializer_list<RealtimeHost*> hosts, int max_ms);

 protected:
  /// Readable when something has arrived.
  virtual int GetSocket() const = 0;
};

}  // namespace Pellix::inline Platform
