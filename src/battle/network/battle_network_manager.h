#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "battle/network/entity_network_manager.h"
#include "battle/network/player_join_manager.h"
#include "core/host/timers.h"
#include "core/vantor.h"
#include "game/event_observers.h"
#include "game/exit_code.h"
#include "network/replication/network_systems.h"

namespace Vantor {

class BattleManager;
class BattleTransportManager;
struct BattleMatchInfo;

/// Connects a battle to its peers. A mission has no peers: `StartConnect` and `OnMapLoaded` call
/// back at once, and the client's simulation is authoritative.
class BattleNetworkManager final : public EntityNetworkManager {
 public:
  /// `battle` must outlive this object.
  explicit BattleNetworkManager(BattleManager& battle);
  ~BattleNetworkManager() override;

  /// Null outside of battles.
  static BattleNetworkManager* GetCurrent();

  // Called by the battle, in this order.

  /// Calls back `BattleManager::OnConnect` or `OnDisconnect`.
  void StartConnect(std::string_view map_id);
  /// To be called in each participating simulation, once the battle has created its systems.
  void OnSimCreate();
  /// Starts the network. In a mission, only calls back `BattleManager::OnReadyToSpawn`.
  void OnMapLoaded();
  /// Disconnects from the peers.
  void EndBattle();
  /// Removes the systems that `OnSimCreate` has added to the current simulation.
  void DestroySim();

  bool IsNetworkEnabled() const { return GetNetworkMode() != NetworkMode::None; }
  bool IsPvP() const;
  BattleManager& GetBattle() const { return battle_; }
  PlayerJoinManager& GetPlayers() { return players_; }
  /// Called when a player's heroes have been spawned.
  void OnPlayerSpawned();
  /// Includes players who haven't joined yet: devices enter the room before they load the map.
  int CountPlayersInRoom() const;
  /// On the server: whether a player hasn't joined, and won't come any more. `waited`: how long the
  /// others have waited, in milliseconds.
  bool IsSomebodyGone(int32_t waited) const;

  // Called by the code that replicates entities.

  int GetPing() const override;
  std::string DescribePlayers() const override { return players_.ToText(); }
  void OnServerReady(const Connection& conn) override;
  void OnServerDisconnect(const Connection& conn) override;
  void OnServerAddPlayer(const Connection& conn, int player_controller_id) override;
  void OnClientConnect(const Connection& conn) override;
  void OnClientDisconnect(const Connection& conn) override;

 private:
  /// Chooses this process's role in the match, and returns the transport for it.
  std::unique_ptr<BattleTransportManager> ChooseMode(const BattleMatchInfo& match);
  void OnConnect(std::string_view map_id);
  void OnDisconnect(ExitCode why);
  void OnPlayerLost();
  /// Starts the time limit for waiting for peers. When it is over, the match ends.
  void WaitForPeers();

  BattleManager& battle_;
  PlayerJoinManager players_;
  std::unique_ptr<BattleTransportManager> transport_;
  std::array<std::optional<NetworkSimSystem>, 2> systems_;
  std::optional<NetworkTrueSystem> frames_;
  bool has_spawned_ = false;
  /// How many clients have disconnected without having joined.
  int lost_players_ = 0;
  TrueTimer patience_;
  EventObservers events_;
};

}  // namespace Vantor
