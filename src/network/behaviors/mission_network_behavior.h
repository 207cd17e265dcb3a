#pragma once

#include "network/replication/declared_behavior.h"
#include "teams/battle_results_tracker.h"

namespace Vantor {

/// Replicates the battle's progress and score, and corrects the battle's clock on clients. A
/// client's clock is set to the server's time if it is behind, or more than a second ahead.
class MissionNetworkBehavior final : public DeclaredBehavior<MissionNetworkBehavior> {
 public:
  static constexpr uint32_t LOADED_DIRTY_BIT = 1;
  static constexpr uint32_t ENDED_DIRTY_BIT = 2;
  static constexpr uint32_t SUPPRESSOUTROVICTORY_DIRTY_BIT = 4;
  static constexpr uint32_t SUPPRESSOUTRODEFEAT_DIRTY_BIT = 8;
  static constexpr uint32_t WINNINGTEAM_DIRTY_BIT = 16;
  static constexpr uint32_t READYWITHRESULTS_DIRTY_BIT = 32;
  static constexpr uint32_t BATTLE_TIME_DIRTY_BIT = 64;
  static constexpr uint32_t JOINED_TIME_DIRTY_BIT = 128;
  static constexpr uint32_t ONE_JOINED_DIRTY_BIT = 256;
  static constexpr uint32_t SCORE_DIRTY_BIT = 512;
  static constexpr uint32_t LOSER_QUIT_DIRTY_BIT = 1024;
  /// The server sends the battle's time at this interval, in milliseconds. A client's clock stops
  /// while the device is suspended, and must then be corrected.
  static constexpr int32_t CLOCK_INTERVAL = 1000;

  static constexpr auto GetFields() {
    using Self = MissionNetworkBehavior;
    return std::tuple{SyncField{&Self::are_all_players_loaded_, LOADED_DIRTY_BIT},
                      SyncField{&Self::has_ended_, ENDED_DIRTY_BIT},
                      SyncField{&Self::suppress_outro_victory_, SUPPRESSOUTROVICTORY_DIRTY_BIT},
                      SyncField{&Self::suppress_outro_defeat_, SUPPRESSOUTRODEFEAT_DIRTY_BIT},
                      SyncField{&Self::winning_team_, WINNINGTEAM_DIRTY_BIT},
                      SyncField{&Self::is_ready_with_results_, READYWITHRESULTS_DIRTY_BIT},
                      SyncField{&Self::battle_time_, BATTLE_TIME_DIRTY_BIT},
                      SyncField{&Self::joined_time_, JOINED_TIME_DIRTY_BIT},
                      SyncField{&Self::is_one_player_joined_, ONE_JOINED_DIRTY_BIT},
                      SyncField{&Self::defeated_by_a_, SCORE_DIRTY_BIT},
                      SyncField{&Self::defeated_by_b_, SCORE_DIRTY_BIT},
                      SyncField{&Self::has_loser_quit_, LOSER_QUIT_DIRTY_BIT}};
  }

  void OnStartServer() override { FixedUpdate(0); }
  void FixedUpdate(float dt) override;

 private:
  void CollectScore();
  void TakeScore();
  void TakeBattleTime(int32_t& clock) const;

  bool are_all_players_loaded_ = false;
  bool has_ended_ = false;
  bool suppress_outro_victory_ = false;
  bool suppress_outro_defeat_ = false;
  char winning_team_ = 0;
  bool has_loser_quit_ = false;
  bool is_ready_with_results_ = false;
  int32_t battle_time_ = -1;
  int32_t joined_time_ = -1;
  bool is_one_player_joined_ = false;
  // The enemies that each team has defeated.
  DefeatedUnits defeated_by_a_;
  DefeatedUnits defeated_by_b_;
};

}  // namespace Vantor
