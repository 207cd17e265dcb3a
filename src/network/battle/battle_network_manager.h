#pragma once

#include <string_view>

#include "core/vantor.h"
#include "network/battle/player_join_manager.h"
#include "network/network_manager.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

class BattleManager;

/// A battle's way to its peers. Without a network there are none: each request is answered within
/// the call, and the client's simulation decides.
class BattleNetworkManager final : public NetworkManager {
 public:
  /// `battle` must outlive it.
  explicit BattleNetworkManager(BattleManager& battle) : battle_(battle), players_(*this) {}

  /// Answers with `BattleManager::OnConnect`.
  void StartConnect(std::string_view map_id);
  /// Lets the players of the arena in. Answers with `BattleManager::OnReadyToSpawn`.
  void OnMapLoaded();
  /// Nothing is told to peers any more.
  void EndBattle() { did_end_ = true; }

  bool DidEnd() const { return did_end_; }
  bool IsLocalPlayer(const Entity& entity) const;
  bool IsPvP() const;
  bool IsPvE() const;

  BattleManager& GetBattle() const { return battle_; }
  PlayerJoinManager& GetPlayers() { return players_; }

 private:
  BattleManager& battle_;
  PlayerJoinManager players_;
  bool did_end_ = false;
};

}  // namespace Vantor
