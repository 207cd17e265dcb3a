#pragma once

#include <string>
#include <vector>

#include "entities/instance_id.h"
#include "network/replication/declared_behavior.h"
#include "platform/math/vector.h"

namespace Vantor {

struct PlayerInfo;

/// Replicates a player's identity and heroes, and which hero is active.
class PlayerNetworkBehavior final : public DeclaredBehavior<PlayerNetworkBehavior> {
 public:
  static constexpr uint32_t TAG_TEAM_DIRTY_BIT = 1;
  /// Sent instead of the player id if the player is a bot.
  static constexpr const char* EMPTY_PLAYER_ID = "NONE";

  static constexpr auto GetFields() {
    using Self = PlayerNetworkBehavior;
    return std::tuple{SyncField{&Self::player_id_},
                      SyncField{&Self::player_number_},
                      SyncField{&Self::player_team_},
                      SyncField{&Self::tag_team_},
                      SyncField{&Self::active_index_, TAG_TEAM_DIRTY_BIT, false},
                      SyncField{&Self::is_swap_after_death_, TAG_TEAM_DIRTY_BIT, false},
                      SyncField{&Self::swap_target_location_, TAG_TEAM_DIRTY_BIT, false}};
  }

  void OnStartServer() override;
  void FixedUpdate(float dt) override;

 private:
  void CollectSwap(PlayerInfo& player);
  /// Sets up the player's team on a client. The team's characters already exist there, since the
  /// server sends them before the player's own entity.
  void InitializeTagTeamEntities();

  std::string player_id_;
  int32_t player_number_ = -1;
  char player_team_ = 'x';
  std::vector<InstanceId> tag_team_;
  int32_t active_index_ = 0;
  bool is_swap_after_death_ = false;
  Vector3 swap_target_location_;

  bool has_team_ = false;
  /// On clients: whether a received swap must still be carried out.
  bool is_swap_due_ = false;
};

}  // namespace Vantor
