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

/// The enemies that a player has defeated so far, from which his score in the arena is computed.
struct DefeatedUnits {
  int32_t ComputeScore() const;
  bool operator==(const DefeatedUnits&) const = default;

  int32_t Troops = 0;
  int32_t Heroes = 0;

  static constexpr std::tuple WIRE_FIELDS{&DefeatedUnits::Troops, &DefeatedUnits::Heroes};
};

/// Counts what one player achieves in the simulation in which it is made, and gives the stars.
class BattleResultsTracker final : private ISimTimeObserver {
 public:
  static constexpr int MAX_STARS = 3;

  /// `player` must outlive it.
  explicit BattleResultsTracker(const PlayerManagerComponent& player);
  ~BattleResultsTracker();

  /// When the player has his team.
  void Initialize();

  /// The end of a mission does this by itself. `EventId::MissionResults` brings them as a
  /// `Boxed<BattleResult>`, before they are booked.
  void ConstructBattleResult(const MissionCompleteEventInfo& info,
                             bool send_mission_results = true);

  /// Null until then. What happens later does not change it.
  const std::shared_ptr<TarvoShared::BattleResult>& GetBattleResults() const { return results_; }
  int GetStarsEarned() const { return results_ ? results_->Stars : 0; }
  /// Also after a draw.
  bool IsVictory() const { return GetStarsEarned() > 0; }
  /// None until the end, and after a draw.
  std::optional<bool> IsWinner() const { return is_winner_; }

  /// Milliseconds of the simulation since the battle was ready to be played.
  int32_t GetTimePlayed() const { return time_played_; }

  /// In the order of the team.
  const std::vector<TarvoShared::BattleCharacterStats>& GetCharacterStats() const { return stats_; }
  DefeatedUnits GetDefeated() const { return {totals_.UnitsDefeated, totals_.PlayerUnitsDefeated}; }
  /// For a device, which does not count them itself, since it may miss deaths on a bad connection.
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
  /// The other totals.
  TarvoShared::BattleResult totals_;
  std::shared_ptr<TarvoShared::BattleResult> results_;
  std::optional<bool> is_winner_;
  int32_t time_played_ = 0;
  EventObservers events_;
};

}  // namespace Vantor
