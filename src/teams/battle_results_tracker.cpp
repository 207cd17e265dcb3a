#include "teams/battle_results_tracker.h"

#include <algorithm>

#include "combat/health/health_sim_component.h"
#include "combat/weapons/target_sim_component.h"
#include "content/configs/constants.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "core/time/sim_time_engine.h"
#include "entities/characters/character_component.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/characters/group_component.h"
#include "game/game_service.h"
#include "game/payloads/combat_payloads.h"
#include "game/payloads/mission_payloads.h"
#include "match/running_battle.h"
#include "network/replication/network_utils.h"
#include "platform/math/numbers.h"
#include "teams/player_manager_component.h"

namespace Vantor {

int32_t DefeatedUnits::ComputeScore() const {
  TarvoShared::BattleResult result;
  result.UnitsDefeated = Troops;
  result.PlayerUnitsDefeated = Heroes;
  return result.ComputeTotalScore();
}

BattleResultsTracker::BattleResultsTracker(const PlayerManagerComponent& player)
    : player_(player), clock_(Service::GetSim().GetSimTime()) {
  totals_.TimeRemaining = -1;
  events_.OnSim(EventId::WeaponShotFired, [this](Entity& shooter) { OnShotFired(shooter); });
  events_.OnSim(EventId::EntityDamaged,
                [this](const EntityDamagedEventInfo& info) { OnDamaged(info); });
  // Deaths are counted before scripts are informed of them, since a script may end the mission
  // because of a death.
  events_.OnSim(
      EventId::CharacterDeathTriggered, [this](Entity& dead) { OnDeathTriggered(dead); },
      EventPriority::BeforeDefault);
  events_.OnSim(EventId::BossDefeated, [this] { totals_.BossUnitsDefeated++; });
  events_.OnSim(EventId::HudCountdownTimerUpdated,
                [this](Object* time) { OnTimeRemainingUpdated(time); });
  // The results only contain the remaining time if the countdown is still shown at the end.
  events_.OnSim(EventId::HudCountdownTimerToggled, [this](const Boxed<bool>& is_shown) {
    if (!is_shown.Value) totals_.TimeRemaining = -1;
  });
  events_.OnSim(EventId::MissionCompleted,
                [this](const MissionCompleteEventInfo& info) { ConstructBattleResult(info); });
  events_.OnSim(EventId::GameStateReadied, [this] { time_played_ = 0; });
  clock_.RegisterSimTimeObserver(this);
}

BattleResultsTracker::~BattleResultsTracker() { clock_.UnregisterSimTimeObserver(this); }

void BattleResultsTracker::Initialize() {
  if (const auto& battle = GameService::Get().Battle) {
    totals_.MissionUid = battle->GetMissionUid();
  }
  is_winner_.reset();
  stats_.clear();
  for (const EntityHandle& member : player_.TagTeamInfo.Characters) {
    const auto* character = member.Find<CharacterComponent>();
    stats_.emplace_back().CharacterUid = character ? character->CharacterUid : "";
  }
}

TarvoShared::BattleCharacterStats* BattleResultsTracker::CharacterStatsFor(
    const Entity* character) {
  const auto& members = player_.TagTeamInfo.Characters;
  const auto place = static_cast<size_t>(std::ranges::find(members, character, &EntityHandle::Get) -
                                         members.begin());
  return character && place < stats_.size() ? &stats_[place] : nullptr;
}

void BattleResultsTracker::OnSimTime(uint32_t dt) {
  time_played_ += static_cast<int32_t>(dt);
  if (auto* stats = CharacterStatsFor(player_.TagTeamInfo.GetActiveCharacter())) {
    stats->TimeUsed += static_cast<int32_t>(dt);
  }
}

void BattleResultsTracker::OnShotFired(const Entity& shooter) {
  auto* stats = CharacterStatsFor(&shooter);
  if (!stats) return;
  stats->ShotsFired++;
  const auto* aim = shooter.Get<TargetSimComponent>();
  const Entity* target = aim ? aim->GetTarget() : nullptr;
  // Hits on buildings count too, because they may be the objective of a mission.
  if (target && target->Has<HealthSimComponent>()) stats->ShotsHit++;
}

void BattleResultsTracker::OnDamaged(const EntityDamagedEventInfo& info) {
  auto* stats = CharacterStatsFor(info.Source);
  if (!stats || !info.Attacked || !info.Attacked->Has<CharacterComponent>()) return;
  stats->DamageDealt += info.DamageDealt;
  if (info.DamageDealt > 0 && !info.Attacked->Is(&HealthSimComponent::IsAlive)) {
    stats->EnemiesDefeated++;
  }
}

void BattleResultsTracker::SetDefeated(const DefeatedUnits& defeated) {
  totals_.UnitsDefeated = defeated.Troops;
  totals_.PlayerUnitsDefeated = defeated.Heroes;
}

void BattleResultsTracker::OnDeathTriggered(const Entity& dead) {
  if (!NetworkUtils::IsAuthoritativeSim()) return;
  const auto* character = dead.Get<CharacterComponent>();
  if (!character) return;
  const Entity* active = player_.TagTeamInfo.GetActiveCharacter();
  if (!active) return Debug::LogError("Tag team not received yet in OnDeathTriggered");
  if (!GroupComponent::IsEnemy(dead, *active)) return;
  if (EntityTagUtils::HasTag(dead, EntityTagUtils::SUMMON_TAG)) return;
  (character->IsPlayer() ? totals_.PlayerUnitsDefeated : totals_.UnitsDefeated)++;
}

void BattleResultsTracker::OnTimeRemainingUpdated(const Object* time) {
  if (const auto* whole = dynamic_cast<const Boxed<int32_t>*>(time)) {
    totals_.TimeRemaining = whole->Value;
  } else if (const auto* exact = dynamic_cast<const Boxed<float>*>(time)) {
    totals_.TimeRemaining = Numbers::ToInt32(std::nearbyint(exact->Value));
  }
}

void BattleResultsTracker::ConstructBattleResult(const MissionCompleteEventInfo& info,
                                                 bool send_mission_results) {
  if (info.WinTeam != Constants::DRAW_TEAM) is_winner_ = info.WinTeam == player_.GetPlayerTeam();
  auto results = std::make_shared<TarvoShared::BattleResult>(totals_);
  results->Stars = ComputeStars(info.WinTeam);
  results->PlayerQuit = info.HasLoserQuit && info.WinTeam != player_.GetPlayerTeam();
  // Copies the statistics, since they may still change. The backend and the player's account must
  // get the same values.
  results->Stats.emplace();
  for (const auto& stats : stats_) {
    results->Stats->push_back(std::make_shared<TarvoShared::BattleCharacterStats>(stats));
  }
  results_ = std::move(results);
  if (send_mission_results) SendSimEvent(EventId::MissionResults, Boxed(*results_));
}

int BattleResultsTracker::ComputeStars(char winner) const {
  const auto& battle = GameService::Get().Battle;
  const VantorGameMode mode = battle ? battle->GetGameMode() : VantorGameMode::Invalid;
  if (mode == VantorGameMode::Invalid) {
    Debug::LogErrorFormat("Unknown game mode at end of battle to finalize results: {0}", mode);
    return GetStarsEarned();
  }
  if (winner != player_.GetPlayerTeam()) return winner == Constants::DRAW_TEAM ? 1 : 0;
  return mode == VantorGameMode::ArenaPvE ? ComputeCampaignStars() : ComputeArenaStars();
}

/// One to three stars for the remaining health of the team's first hero; 0 without this hero. Three
/// need more than two thirds of the maximum health, two need more than one third.
int BattleResultsTracker::ComputeCampaignStars() const {
  const Entity* leader = player_.TagTeamInfo.GetCharacterAt(0);
  const auto* health = leader ? leader->Get<HealthSimComponent>() : nullptr;
  if (!health) return 0;
  const int64_t most = std::max(health->GetMaxHealth(), 1);
  const int64_t stars = (int64_t{health->GetCurrentHealth()} * MAX_STARS + most - 1) / most;
  return static_cast<int>(std::clamp<int64_t>(stars, 1, MAX_STARS));
}

int BattleResultsTracker::ComputeArenaStars() const {
  const auto dead = std::ranges::count_if(player_.TagTeamInfo.Characters, TagTeamInfo::IsDead);
  return std::max(MAX_STARS - static_cast<int>(dead), 1);
}

}  // namespace Vantor
