#pragma once

#include <cstdint>
#include <future>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "services/relay/relay_room.h"

namespace Vantor {

/// Decides who may enter which room. Called on the relay's thread, so it must not block.
class RelayAuthority {
 public:
  virtual ~RelayAuthority() = default;
  /// See `GetBattleServerProof`.
  virtual bool IsBattleServer(const std::string& room, std::string_view proof) const = 0;
  virtual bool IsPlayer(const std::string& player_id, std::string_view token) const = 0;
  /// Whether the player has been called to that room. Nobody may wait for the answer.
  virtual std::future<bool> IsExpected(const std::string& room, const std::string& player_id) = 0;
  /// A battle server has entered its room, or left it.
  virtual void OnServer(const std::string& room, bool is_there) {
    static_cast<void>(room), static_cast<void>(is_there);
  }
  /// One line for operators.
  virtual void WriteLog(const std::string& line) = 0;
};

/// Handles all messages of the relay's clients, malformed ones included: sends them the regions,
/// admits them to their rooms, and limits their traffic. For one thread.
class RelayDesk {
 public:
  /// The authority must outlive it.
  RelayDesk(RoomClient::Regions regions, RelayAuthority& authority);
  ~RelayDesk();

  /// Times are milliseconds of any clock that only goes on.
  void OnEvent(const RealtimeEvent& event, int64_t now);
  /// Admits clients that the authority has confirmed, and drops those that enter no room in time.
  /// To be called a few times a second.
  void CheckClients(int64_t now);
  void CloseRoom(std::string_view name);

 private:
  struct Client;

  /// False if the client is to go.
  bool OnMessage(Client& client, const RealtimeEvent& event, int64_t now);
  bool SetProperties(Client& client, WireReader& reader);
  void Authenticate(Client& client, WireReader& reader);
  static void Admit(Client& client, bool is_expected);
  /// Logs a client's misbehaviour for the operator.
  void Complain(const Client& client, std::string_view what, int64_t now);
  void DismissFormer(const Client& client);
  void SendRegions(const Client& client) const;
  bool EnterRoom(Client& client, WireReader& reader, int64_t now);
  static void SendCode(const Client& client, RoomRequest request, int16_t code);

  const RoomClient::Regions regions_;
  RelayAuthority& authority_;
  std::unordered_map<const RealtimeConnection*, std::unique_ptr<Client>> clients_;
  std::map<std::string, RelayRoom, std::less<>> rooms_;
  Allowance complaints_{1, 100};
};

}  // namespace Vantor
