#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "platform/realtime/host_lookup.h"
#include "platform/realtime/realtime_host.h"

namespace Pellix::inline Platform {

/// Exchanges messages over TCP, for networks that block UDP. A lost packet delays all later
/// messages.
class StreamHost final : public RealtimeHost {
 public:
  /// Listens for clients.
  StreamHost(const std::string& address, int port, const RealtimeOptions& options);
  /// Connects to a server.
  StreamHost(const std::string& server, const RealtimeOptions& options);
  ~StreamHost() override;

  bool Poll(RealtimeEvent& event) override;
  void Flush() override;
  int GetPort() const override;
  int64_t GetBytesIn() const override { return bytes_in_; }
  int64_t GetBytesOut() const override { return bytes_out_; }

 private:
  class Line;
  struct Frame;

  explicit StreamHost(const RealtimeOptions& options);
  int GetSocket() const override { return epoll_; }
  Line& AddLine(int socket);
  void Accept();
  void BeginToConnect();
  void OnSocketReady(int socket, uint32_t events);
  /// Sends pings, and reports peers that have timed out.
  void CheckTimes();
  /// Queues the last event of a connection, once. The connection is destroyed in the `Poll` after
  /// the one that returns this event.
  void End(Line& line, RealtimeEventKind kind);
  /// Reads into the connection's buffer. False without new data, or if the connection has ended.
  bool Receive(Line& line);
  /// The next frame, valid until more is received; none if it isn't complete yet. Ends a connection
  /// that sends a malformed frame.
  std::optional<Frame> TakeFrame(Line& line);
  void OnSignOfLife(Line& line, const Frame& frame);
  /// Sets `event` to the connection's next message. False if there is none.
  bool ReadNext(Line& line, RealtimeEvent& event);
  bool TakeMessage(RealtimeEvent& event);
  void CheckSockets();

  const RealtimeOptions options_;
  std::optional<HostLookup> lookup_;
  int epoll_ = -1;
  int listener_ = -1;
  std::unordered_map<int, std::unique_ptr<Line>> lines_;
  uint64_t last_number_ = 0;
  /// Connections that may have unread data.
  std::deque<Line*> unread_;
  std::deque<RealtimeEvent> events_;
  /// Connections whose last event has been handed out. The next `Poll` destroys them.
  std::vector<std::unique_ptr<Line>> ended_;
  int64_t next_check_ = 0;
  int64_t bytes_in_ = 0;
  int64_t bytes_out_ = 0;
};

}  // namespace Pellix::inline Platform
