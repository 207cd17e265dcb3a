#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>
#include <tuple>
#include <vector>

#include "core/time/time_observers.h"
#include "core/vantor.h"
#include "game/event_observers.h"
#include "player_model/model/battle_result.h"

namespace Pellix {
class Entity;
class SimTimeEngine;
}  // namespace Pellix

namespace Vantor {

struct EntityDamagedEventInfo;
struct MissionCompleteEventInfo;
class PlayerManagerComponent;

/// The numbers of a player's defeated enemies, without summoned ones. They determine the player's
/// score in the arena.
struct DefeatedUnits {
  int32_t ComputeScore() const;
  bool operator==(const DefeatedUnits&) const = default;

  int32_t Troops = 0;
  int32_t Heroes = 0;

  static constexpr std::tuple WIRE_FIELDS{&DefeatedUnits::Troops, &DefeatedUnits::Heroes};
};

/// Collects a player's statistics during a battle, and the stars that the player earns. Observes
/// the simulation that is current when the tracker is created.
class BattleResultsTracker final : private ISimTimeObserver {
 public:
  static constexpr int MAX_STARS = 3;

  /// `player` must outlive this object.
  explicit BattleResultsTracker(const PlayerManagerComponent& player);
  ~BattleResultsTracker();

  /// Prepares the statistics of each member of the player's team. Call this when the team is
  /// complete.
  void Initialize();

  /// Computes the results. Called automatically at the end of the mission. If
  /// `send_mission_results` is true, sends `EventId::MissionResults` with a `Boxed<BattleResult>`,
  /// before the results are applied to the player's account.
  void ConstructBattleResult(const MissionCompleteEventInfo& info,
                             bool send_mission_results = true);

  /// Null until `ConstructBattleResult` has run, which creates a new object each time.
  const std::shared_ptr<TarvoShared::BattleResult>& GetBattleResults() const { return results_; }
  int GetStarsEarned() const { return results_ ? results_->Stars : 0; }
  /// Whether the player has earned at least one star. A draw earns one star, so it counts as a
  /// victory here.
  bool IsVictory() const { return GetStarsEarned() > 0; }
  /// Whether the player's team has won. Empty before `ConstructBattleResult` and after a draw.
  std::optional<bool> IsWinner() const { return is_winner_; }

  /// The simulated time since the battle became ready to be played, in milliseconds.
  int32_t GetTimePlayed() const { return time_played_; }

  /// The statistics of each character, in the order of the player's team.
  const std::vector<TarvoShared::BattleCharacterStats>& GetCharacterStats() const { return stats_; }
  DefeatedUnits GetDefeated() const { return {totals_.UnitsDefeated, totals_.PlayerUnitsDefeated}; }
  /// Sets the numbers of defeated enemies that the server has sent: its clients don't count deaths.
  void SetDefeated(const DefeatedUnits& defeated);
  /// Null for a character that is not in the team.
  TarvoShared::BattleCharacterStats* CharacterStatsFor(const Entity* character);

 private:
  void OnSimTime(uint32_t dt) override;
  void OnShotFired(const Entity& shooter);
  void OnDamaged(const EntityDamagedEventInfo& info);
  void OnDeathTriggered(const Entity& dead);
  void OnTimeRemainingUpdated(const Object* time);
  int ComputeStars(char winner) const;
  int ComputeCampaignStars() const;
  int ComputeArenaStars() const;

  const PlayerManagerComponent& player_;
  SimTimeEngine& clock_;
  std::vector<TarvoShared::BattleCharacterStats> stats_;
  /// The player's statistics that are counted for the whole team, not for each character.
  TarvoShared::BattleResult totals_;
  std::shared_ptr<TarvoShared::BattleResult> results_;
  std::optional<bool> is_winner_;
  int32_t time_played_ = 0;
  EventObservers events_;
};

}  // namespace Vantor
