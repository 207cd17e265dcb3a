#pragma once

#include <string>
#include <vector>

#include "entities/instance_id.h"
#include "network/replication/declared_behavior.h"
#include "platform/math/vector.h"

namespace Vantor {

struct PlayerInfo;

/// Replicates a player's identity, and the member of his team that is in play.
class PlayerNetworkBehavior final : public DeclaredBehavior<PlayerNetworkBehavior> {
 public:
  static constexpr uint32_t TAG_TEAM_DIRTY_BIT = 1;
  /// Sent in place of a bot's id.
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
  /// Players come after their characters.
  void InitializeTagTeamEntities();

  std::string player_id_;
  int32_t player_number_ = -1;
  char player_team_ = 'x';
  std::vector<InstanceId> tag_team_;
  int32_t active_index_ = 0;
  bool is_swap_after_death_ = false;
  Vector3 swap_target_location_;

  bool has_team_ = false;
  /// The swap is asked for until it can be made.
  bool is_swap_due_ = false;
};

}  // namespace Vantor
