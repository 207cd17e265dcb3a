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
  /// The player's id at the backend; empty for bots and in the campaign.
  std::string PlayerId;
  char PlayerTeam = 'x';
  Vantor::TagTeamInfo TagTeamInfo;
  /// Whether the whole team is revived when all its members are dead.
  bool ShouldAutoReviveTagTeam = false;

  // Parameters of the last swap.
  bool IsSwapAfterDeath = false;
  Vector3 SwapTargetLocation;

  /// Whether the server must still inform the player's device that a swap was refused. The device
  /// then undoes the swap.
  bool IsSwapRefused = false;

  /// Whether the player's device has reported that its state differs from the server's.
  bool HasReportedDesync = false;

  /// Counters for abilities that depend on chance. Every failure adds 1, and a success resets the
  /// counter to 1. After many failures, the chance increases.
  Portway::LinkedHashMap<std::string, int32_t> StreakBreakCounters;
};

/// The component of an entity that represents a player, not a character.
class PlayerManagerComponent final : public CustomComponent<PlayerManagerComponent>,
                                     public PlayerInfo {
 public:
  PlayerManagerComponent();
  ~PlayerManagerComponent() override;

  // These functions return a player of the current simulation; null if there is no such player.
  // `Of` returns the player to whom the character belongs.
  static PlayerManagerComponent* Find(int player_number);
  static PlayerManagerComponent* Of(const Entity* character);
  /// The player of this device. Null in a server's simulation, and while he has no character.
  static PlayerManagerComponent* GetLocal();
  /// All players, sorted by their numbers, which may have gaps.
  static std::vector<PlayerManagerComponent*> GetAll();

  void SetPlayerInfo(int player_number, std::string_view player_id, char player_team);
  /// Prepares the player's statistics for the battle. Call this when the team is complete.
  void Initialize();

  char GetPlayerTeam() const { return PlayerTeam; }
  char GetEnemyTeam() const;
  /// The index of the active hero in the player's team; -1 if the player has no team.
  int GetActiveCharacterIndex() const {
    return TagTeamInfo.IsValid() ? TagTeamInfo.ActiveIndex : -1;
  }
  // The averages are computed by the first call, and don't change afterwards. Halves are rounded to
  // the nearest even number.
  int GetAverageTeamRank();
  int GetAverageTeamLevel();
  BattleResultsTracker& GetBattleResultsTracker() const { return *tracker_; }

  /// Makes the hero at `next_index` active. If this device has already made the swap without
  /// waiting for the server, the swap becomes final. Returns false if nothing has changed. After a
  /// death, the authoritative simulation ignores `next_index` and chooses the hero itself.
  bool PerformTagTeamSwap(int next_index, bool is_swap_after_death, const Vector3& target_location);
  /// Starts the delay before the dead active hero is replaced. Does nothing if the mission has
  /// ended, or if nobody can replace the hero.
  void RunAutoswapTimerOnDeath();
  void KillAutoswapTimer() { autoswap_timer_.Stop(); }

 private:
  void AddState(StateHash& hash) const override;
  void OnAttached(Entity& entity) override;
  void OnDetached(Entity& entity) override;
  /// Returns the index of the next living hero; -1 if there is none. If the whole team is dead and
  /// `ShouldAutoReviveTagTeam` is true, revives the team first.
  int ChooseSuccessor();

  std::optional<int> average_team_rank_;
  std::optional<int> average_team_level_;
  std::unique_ptr<BattleResultsTracker> tracker_;
  SimTimer autoswap_timer_;
};

}  // namespace Vantor
