#pragma once

#include <atomic>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "platform/realtime/realtime_server.h"
#include "services/relay/relay_desk.h"

namespace Vantor {

struct RelayOptions {
  std::string Host = "127.0.0.1";
  /// For both protocols; 0 takes a free one.
  int Port = 5055;
  /// Without any, this relay is the region "us".
  RoomClient::Regions Regions = {};
  /// Simulated disturbances for the datagrams of devices.
  Disturbance Network = {};
};

/// Forwards the packets of battles between the members of a room. It is name server, master
/// and game server in one, and works on a thread of its own.
class Relay {
 public:
  /// The authority must outlive it. Throws `NetworkError`.
  Relay(const RelayOptions& options, RelayAuthority& authority);
  Relay(const Relay&) = delete;
  Relay& operator=(const Relay&) = delete;
  ~Relay();

  /// "host:port".
  std::string GetAddress() const;
  /// For battle servers, whose packets are not disturbed.
  std::string GetServerAddress() const;
  /// Disconnects all members of a room, and players who are joining it. From any thread; takes
  /// effect soon.
  void CloseRoom(const std::string& name);

 private:
  void Work(RelayDesk desk);

  const std::string host_;
  RealtimeServer server_;
  std::atomic<bool> is_stopping_ = false;
  std::mutex mutex_;
  std::vector<std::string> rooms_to_close_;
  std::thread thread_;
};

}  // namespace Vantor
