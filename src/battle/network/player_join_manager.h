#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/vantor.h"
#include "match/player_selections.h"
#include "network/wire/network_message.h"
#include "platform/system/lifetime.h"

namespace Vantor {

class BattleNetworkManager;
class NetworkClient;
class NetworkConnection;
class NetworkServer;

/// A player who has joined a match, with his heroes.
struct BattlePlayerInfo : BattlePlayerSelectionInfo {
  /// Counts from 0 in the order of joining. Players with even numbers are on the same team.
  int PlayerNumber = -1;
  /// Closed once the player has left; null for a bot.
  std::shared_ptr<NetworkConnection> Connection;

  bool IsBotControlled() const { return !Connection; }
  /// For the log.
  std::string ToString() const;
};

/// Admits players to a match: identifies the player of a connection, gets his selection of heroes,
/// assigns a side, and spawns the heroes and his player entity.
///
/// A client reports that it is ready, requests a player, and sends its player's id. The server
/// replies with its version, and sends each player's selection to all clients. Clients learn the
/// sides from the entities.
class PlayerJoinManager {
 public:
  /// `network` must outlive this object.
  explicit PlayerJoinManager(BattleNetworkManager& network) : network_(network) {}

  // On a client

  static void RegisterClientHandlers(NetworkClient& client);
  static void OnClientConnect(NetworkConnection& server);

  // On the server

  void RegisterServerHandlers(NetworkServer& server);
  /// Sends the selections of all players who have joined.
  void SendSelections(NetworkConnection& client) const;
  void OnServerAddPlayer(const std::shared_ptr<NetworkConnection>& conn);
  void AddBot(BattlePlayerSelectionInfo selection);
  /// Called when a client has disconnected. Returns its player, whose data stays; null if the
  /// client hadn't joined yet.
  const BattlePlayerInfo* Remove(const std::shared_ptr<NetworkConnection>& conn);

  /// Null if nobody has joined under this number.
  const BattlePlayerInfo* GetPlayer(int player_number) const;
  /// Doesn't count players who have left.
  int GetPlayerCount() const;
  /// Whether all players of the match have joined. Some may have left since.
  bool IsFull() const;
  /// One line for each player, for the log.
  std::string ToText() const;

  /// The characters' uids, for the log.
  static std::string FormatCharacterSelection(const BattlePlayerSelectionInfo& selection);

 private:
  void OnPlayerId(const NetworkMessage& message);
  /// Whether the match still accepts a player with this id.
  bool CanJoin(std::string_view player_id) const;
  void RequestSelection(const std::string& player_id,
                        const std::shared_ptr<NetworkConnection>& conn);
  void Join(BattlePlayerInfo player);
  char ChooseTeam(int player_number);
  void SpawnPlayer(const BattlePlayerInfo& player, char team);

  BattleNetworkManager& network_;
  /// Clients that have requested a player, but have not sent his id yet.
  std::vector<std::shared_ptr<NetworkConnection>> joining_;
  /// A deque, so that pointers stay valid when more players join.
  std::deque<BattlePlayerInfo> players_;
  /// Whether the sides are swapped: random in a match against a bot, otherwise false. Empty until
  /// the first player joins.
  std::optional<bool> is_reversed_;
  Lifetime lifetime_;
};

}  // namespace Vantor
