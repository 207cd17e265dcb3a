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

/// Decides who may enter which room. The relay calls these functions on its thread, so they must
/// neither block nor throw.
class RelayAuthority {
 public:
  virtual ~RelayAuthority() = default;
  /// Whether the sender of `proof` is the battle server of this room, see `GetBattleServerProof`.
  virtual bool IsBattleServer(const std::string& room, std::string_view proof) const = 0;
  virtual bool IsPlayer(const std::string& player_id, std::string_view token) const = 0;
  /// Whether the player was invited to the match in this room. The result may be available later.
  virtual std::future<bool> IsExpected(const std::string& room, const std::string& player_id) = 0;
  /// Called when a battle server has entered or left its room.
  virtual void OnServer(const std::string& room, bool is_there) {
    static_cast<void>(room), static_cast<void>(is_there);
  }
  /// Called when a player has entered or left a room. If the player's new connection replaces an
  /// older one, only the entry is reported.
  virtual void OnPlayer(const std::string& room, const std::string& player_id, bool is_there) {
    static_cast<void>(room), static_cast<void>(player_id), static_cast<void>(is_there);
  }
  /// Writes one line to the operators' log. `address`: the client's IP address, whose share of the
  /// log is limited; empty for no limit.
  virtual void WriteLog(const std::string& line, const std::string& address) = 0;
};

/// Handles all messages from the relay's clients, even malformed ones. Not thread-safe.
class RelayDesk {
 public:
  /// `authority` must outlive this object.
  RelayDesk(RoomClient::Regions regions, RelayAuthority& authority);
  ~RelayDesk();

  /// `now`: milliseconds of a monotonic clock.
  void OnEvent(const RealtimeEvent& event, int64_t now);
  /// Lets players join a room once the authority has confirmed their invitation. Disconnects
  /// clients that don't join a room in time. Must be called several times per second.
  void CheckClients(int64_t now);
  void CloseRoom(std::string_view name);

 private:
  struct Client;

  /// Handles a message from the client. Returns false if the client must be disconnected.
  bool OnMessage(Client& client, const RealtimeEvent& event, int64_t now);
  bool SetProperties(Client& client, WireReader& reader);
  void Authenticate(Client& client, WireReader& reader);
  static void Admit(Client& client, bool is_expected);
  void WriteLog(const Client& client, std::string_view what) const;
  /// Informs the authority that the client has entered or left its room.
  void Report(const Client& client, bool is_there);
  /// Logs the misbehaviour of a client.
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
