#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/host/timers.h"
#include "entities/component_base.h"
#include "platform/math/vector.h"
#include "shared_support/linked_hash_map.h"
#include "teams/tag_team_info.h"

namespace Vantor {

class BattleResultsTracker;

/// A player, human or bot, and the state of his team.
struct PlayerInfo {
  int PlayerNumber = -1;
  /// The player's id at the backend.
  std::string PlayerId;
  char PlayerTeam = 'x';
  Vantor::TagTeamInfo TagTeamInfo;
  /// When all have fallen, all get up again.
  bool ShouldAutoReviveTagTeam = false;

  // Of the last swap.
  bool IsSwapAfterDeath = false;
  Vector3 SwapTargetLocation;

  /// The player's device has predicted a swap that was refused, and has not been notified yet.
  bool IsSwapRefused = false;

  /// The player's device has said that it no longer agrees.
  bool HasReportedDesync = false;

  /// For each ability how many random rolls have failed in a row.
  Portway::LinkedHashMap<std::string, int32_t> StreakBreakCounters;
};

/// Makes an entity without a body stand for a player.
class PlayerManagerComponent final : public CustomComponent<PlayerManagerComponent>,
                                     public PlayerInfo {
 public:
  PlayerManagerComponent();
  ~PlayerManagerComponent() override;

  // In the battle of the current simulation; null if there is no such player.
  static PlayerManagerComponent* Find(int player_number);
  static PlayerManagerComponent* Of(const Entity* character);
  /// The player of this device. A server's simulation has none.
  static PlayerManagerComponent* GetLocal();
  /// By their numbers, which may have gaps.
  static std::vector<PlayerManagerComponent*> GetAll();

  void SetPlayerInfo(int player_number, std::string_view player_id, char player_team);
  /// When the team is complete.
  void Initialize();

  char GetPlayerTeam() const { return PlayerTeam; }
  char GetEnemyTeam() const;
  /// -1 without a team.
  int GetActiveCharacterIndex() const {
    return TagTeamInfo.IsValid() ? TagTeamInfo.ActiveIndex : -1;
  }
  // Computed by the first call; halves are rounded to even numbers.
  int GetAverageTeamRank();
  int GetAverageTeamLevel();
  BattleResultsTracker& GetBattleResultsTracker() const { return *tracker_; }

  /// Swaps, or confirms a swap that this simulation has predicted; false if neither. After a death
  /// the authoritative simulation chooses the member itself.
  bool PerformTagTeamSwap(int next_index, bool is_swap_after_death, const Vector3& target_location);
  /// Brings the next member in after a delay, if there is one and the battle continues.
  void RunAutoswapTimerOnDeath();
  void KillAutoswapTimer() { autoswap_timer_.Stop(); }

 private:
  void AddState(StateHash& hash) const override;
  void OnAttached(Entity& entity) override;
  void OnDetached(Entity& entity) override;
  /// Revives the team if nobody is left. -1 if nobody can come.
  int ChooseSuccessor();

  std::optional<int> average_team_rank_;
  std::optional<int> average_team_level_;
  std::unique_ptr<BattleResultsTracker> tracker_;
  SimTimer autoswap_timer_;
};

}  // namespace Vantor
