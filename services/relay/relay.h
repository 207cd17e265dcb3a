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
  /// The port for both UDP and TCP; 0 chooses a free one.
  int Port = 5055;
  /// The address of each region's relay. If this is empty, this relay serves the only region, "us".
  RoomClient::Regions Regions = {};
  /// Simulated network faults for the UDP packets of players. Battle servers aren't affected.
  Disturbance Network = {};
};

/// Forwards network packets between the players of a battle and their server. Runs on a separate
/// thread.
class Relay {
 public:
  /// `authority` must outlive this object. Throws `NetworkError`.
  Relay(const RelayOptions& options, RelayAuthority& authority);
  Relay(const Relay&) = delete;
  Relay& operator=(const Relay&) = delete;
  ~Relay();

  /// The address at which players' devices can connect, as "host:port".
  std::string GetAddress() const;
  /// The address for battle servers, without simulated network faults.
  std::string GetServerAddress() const;
  const RoomClient::Regions& GetRegions() const { return regions_; }
  /// Disconnects all clients of a room, including those that are still joining. Can be called on
  /// any thread, and returns immediately.
  void CloseRoom(const std::string& name);

 private:
  void Work(RelayDesk desk);

  const std::string host_;
  RealtimeServer server_;
  const RoomClient::Regions regions_;
  std::atomic<bool> is_stopping_ = false;
  std::mutex mutex_;
  std::vector<std::string> rooms_to_close_;
  std::thread thread_;
};

}  // namespace Vantor
