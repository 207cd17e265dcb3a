#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <future>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <thread>
#include <unordered_map>
#include <utility>
#include <vector>

#include "platform/realtime/bad_network.h"
#include "services/relay/relay_room.h"

namespace Vantor {

/// Knows who may enter which room. Asked from several threads.
class RelayAuthority {
 public:
  virtual ~RelayAuthority() = default;
  /// See `GetBattleServerProof`.
  virtual bool IsBattleServer(const std::string& room, std::string_view proof) const = 0;
  virtual bool IsPlayer(const std::string& player_id, std::string_view token) const = 0;
  /// Whether the player has been called to that room. It may take a while.
  virtual bool IsExpected(const std::string& room, const std::string& player_id) = 0;
  /// One line for operators.
  virtual void WriteLog(const std::string& line) = 0;
};

struct RelayOptions {
  std::string Host = "127.0.0.1";
  /// For both protocols; 0 takes a free one.
  int Port = 5055;
  /// Code and "host:port". Without any, this relay is the region "us".
  RoomClient::Regions Regions = {};
  /// Lets anybody in who proves nothing, also as a server. For local runs.
  bool TrustsAll = false;
  /// What the datagrams of devices go through.
  Disturbance Network = {};
};

/// Carries the packets of battles between those who have met in a room. It is name server, master
/// and game server in one, and works on a thread of its own.
class Relay {
 public:
  /// The authority must outlive it. Throws `NetworkError`.
  Relay(RelayOptions options, RelayAuthority& authority);
  Relay(const Relay&) = delete;
  Relay& operator=(const Relay&) = delete;
  ~Relay();

  /// "host:port".
  std::string GetAddress() const;
  /// For battle servers, which come past the disturbances.
  std::string GetServerAddress() const;

 private:
  struct Client;

  void Work();
  void OnEvent(const RealtimeEvent& event);
  /// False if the client is to go.
  bool OnMessage(Client& client, const RealtimeEvent& event);
  void Authenticate(Client& client, WireReader& reader);
  void SendRegions(const Client& client) const;
  bool EnterRoom(Client& client, WireReader& reader);
  void SendCode(const Client& client, RoomRequest request, int16_t code) const;
  /// Looks after those who wait or let others wait.
  void CheckClients();

  const RelayOptions options_;
  RelayAuthority& authority_;
  std::unique_ptr<RealtimeHost> datagrams_;
  std::unique_ptr<RealtimeHost> streams_;
  std::optional<BadNetwork> network_;
  std::unordered_map<const RealtimeConnection*, std::unique_ptr<Client>> clients_;
  std::map<std::string, RelayRoom, std::less<>> rooms_;
  int64_t now_ = 0;
  std::atomic<bool> is_stopping_ = false;
  std::thread thread_;
};

}  // namespace Vantor
