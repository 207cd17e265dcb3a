#pragma once

#include <string_view>

#include "core/vantor.h"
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
  explicit BattleNetworkManager(BattleManager& battle) : battle_(battle) {}

  /// Answers with `BattleManager::OnConnect`.
  void StartConnect(std::string_view map_id);
  /// Answers with `BattleManager::OnReadyToSpawn`.
  void OnMapLoaded();
  /// Nothing is told to peers any more.
  void EndBattle() { did_end_ = true; }

  bool DidEnd() const { return did_end_; }
  bool IsLocalPlayer(const Entity& entity) const;
  bool IsPvP() const;
  bool IsPvE() const;

 private:
  BattleManager& battle_;
  bool did_end_ = false;
};

}  // namespace Vantor
