#include "teams/player_manager_component.h"

#include <cmath>

#include "content/configs/constants.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "entities/map/sim_map.h"
#include "entities/presence.h"
#include "entities/state_hash.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "game/payloads/combat_payloads.h"
#include "match/battle_context.h"
#include "match/running_battle.h"
#include "network/replication/network_utils.h"
#include "player_model/model/character_data.h"
#include "teams/battle_results_tracker.h"
#include "teams/character_utils.h"
#include "teams/tag_team_sim_manager.h"

namespace Vantor {

/// Returns the average of `value` over the team's characters. `name` and `word` are only used in
/// log messages.
static int ComputeTeamAverage(const TagTeamInfo& team, int32_t TarvoShared::CharacterData::*value,
                              std::string_view name, std::string_view word) {
  if (!team.IsValid()) {
    Debug::LogErrorFormat(
        "[ComputeAverageTeam{0}] Unknown tag team info! Defaulting average team {1} to 1!", name,
        word);
    return 1;
  }
  double sum = 0;
  for (const EntityHandle& member : team.Characters) {
    const auto* character = member.Find<CharacterComponent>();
    if (character && character->Data) {
      sum += (*character->Data).*value;
    } else {
      Debug::LogErrorFormat("[ComputeAverageTeam{0}] Invalid character in tag team! Skipping.",
                            name);
    }
  }
  return static_cast<int>(std::nearbyint(sum / static_cast<double>(team.Characters.size())));
}

PlayerManagerComponent::PlayerManagerComponent() = default;
PlayerManagerComponent::~PlayerManagerComponent() = default;

PlayerManagerComponent* PlayerManagerComponent::Find(int player_number) {
  const BattleContext* battle = GameService::GetSim().BattleContext.Get();
  const Entity* entity = battle ? battle->GetPlayerManager(player_number) : nullptr;
  return entity ? entity->Get<PlayerManagerComponent>() : nullptr;
}

PlayerManagerComponent* PlayerManagerComponent::Of(const Entity* character) {
  const auto* component = character ? character->Get<CharacterComponent>() : nullptr;
  return component ? Find(component->PlayerNumber) : nullptr;
}

PlayerManagerComponent* PlayerManagerComponent::GetLocal() {
  if (Service::GetSim().IsServer()) return nullptr;
  return Of(GameService::GetView().LocalPlayerCharacter.Get());
}

std::vector<PlayerManagerComponent*> PlayerManagerComponent::GetAll() {
  std::vector<PlayerManagerComponent*> players;
  const BattleContext* battle = GameService::GetSim().BattleContext.Get();
  if (!battle) return players;
  for (const auto& [number, entity] : battle->GetPlayerManagers()) {
    if (auto* player = entity.Find<PlayerManagerComponent>()) players.push_back(player);
  }
  return players;
}

void PlayerManagerComponent::SetPlayerInfo(int player_number, std::string_view player_id,
                                           char player_team) {
  PlayerNumber = player_number;
  PlayerId = player_id;
  PlayerTeam = player_team;
}

void PlayerManagerComponent::Initialize() {
  StreakBreakCounters.Clear();
  tracker_->Initialize();
}

char PlayerManagerComponent::GetEnemyTeam() const { return TeamUtils::GetEnemyTeam(PlayerTeam); }

int PlayerManagerComponent::GetAverageTeamRank() {
  if (!average_team_rank_) {
    average_team_rank_ =
        ComputeTeamAverage(TagTeamInfo, &TarvoShared::CharacterData::Rank, "Rank", "rank");
  }
  return *average_team_rank_;
}

int PlayerManagerComponent::GetAverageTeamLevel() {
  if (!average_team_level_) {
    average_team_level_ =
        ComputeTeamAverage(TagTeamInfo, &TarvoShared::CharacterData::Level, "Level", "level");
  }
  return *average_team_level_;
}

int PlayerManagerComponent::ChooseSuccessor() {
  const int living = TagTeamInfo.GetNextIndex(/*only_living=*/true);
  // Since the active hero's death, the benched ones may have died too.
  if (living >= 0 || !ShouldAutoReviveTagTeam) return living;
  TagTeamInfo.ReviveAllMembers();
  return TagTeamInfo.GetNextIndex(/*only_living=*/false);
}

bool PlayerManagerComponent::PerformTagTeamSwap(int next_index, bool is_swap_after_death,
                                                const Vector3& target_location) {
  // Only the authoritative simulation chooses the next hero, and revives the team if necessary.
  // Clients use the hero that the server has chosen.
  if (is_swap_after_death && NetworkUtils::IsAuthoritativeSim()) next_index = ChooseSuccessor();
  const bool has_swapped = TagTeamSimManager::RequestChangeToTagTeam(
      TagTeamInfo, next_index, is_swap_after_death, target_location);
  if (!has_swapped) {
    if (!TagTeamInfo.IsWaitingForVerification) return false;
    // The player's device has already swapped in `next`, but at the dead hero's position.
    Entity* previous = TagTeamInfo.PreviousEntity.Get();
    Entity* next = TagTeamInfo.GetActiveCharacter();
    if (is_swap_after_death && previous && next) {
      TagTeamSimManager::StartAfterDeath(*previous, *next, target_location);
    }
  }

  IsSwapAfterDeath = is_swap_after_death;
  SwapTargetLocation = target_location;
  TagTeamInfo.IsWaitingForVerification = false;
  // The new hero may already be dead. The timer must then keep running, so that this hero is
  // replaced too.
  if (!TagTeamInfo::IsDead(TagTeamInfo.GetActiveCharacter())) KillAutoswapTimer();
  const Presence presence(*this);
  SendSimEvent(EventId::CharacterSwapped,
               CharacterSwapEventInfo(TagTeamInfo.PreviousEntity.Get(),
                                      TagTeamInfo.GetActiveCharacter(), is_swap_after_death));
  // Undoing a predicted swap can bring back a hero who has died in the meantime. This hero must be
  // replaced.
  if (presence && TagTeamInfo::IsDead(TagTeamInfo.GetActiveCharacter()) &&
      !autoswap_timer_.IsRunning()) {
    RunAutoswapTimerOnDeath();
  }
  return true;
}

void PlayerManagerComponent::RunAutoswapTimerOnDeath() {
  if (RunningBattle::HasMissionEnded()) return;
  const std::string side = std::string(Constants::TEAM_PREFIX) + PlayerTeam;
  const ActionPoint* start =
      GameService::GetSim().Map->GetActionPointManager().GetRandomStartPosition(side);
  if (!start) {
    return Debug::LogErrorFormat("No available player spawn to respawn from for team: {0}", side);
  }
  if (TagTeamInfo.GetNextIndex(/*only_living=*/true) < 0 && !ShouldAutoReviveTagTeam) return;

  const int64_t seconds = GameUtils::GetGameConstantAsInt("TAG_TEAM_AUTOSWAP_TICKS");
  autoswap_timer_.Start(seconds * 1000, [this, place = start->GetPosition()] {
    // Clients receive the next hero from the server.
    if (!NetworkUtils::IsAuthoritativeSim()) return;
    if (!TagTeamInfo.GetActiveCharacter()) {
      return Debug::LogError("[OnAutoswapOnDeath] Tag team has been cleaned up! Cannot autoswap!");
    }
    PerformTagTeamSwap(-1, /*is_swap_after_death=*/true, place);
  });
  SendEvent(EventId::CharacterAutoSwapStarted);
}

void PlayerManagerComponent::AddState(StateHash& hash) const {
  hash.Add(PlayerNumber, PlayerTeam, TagTeamInfo.Characters, TagTeamInfo.ActiveIndex,
           ShouldAutoReviveTagTeam, autoswap_timer_.IsRunning());
  for (const auto& [ability, count] : StreakBreakCounters) hash.Add(ability, count);
}

void PlayerManagerComponent::OnAttached(Entity&) {
  tracker_ = std::make_unique<BattleResultsTracker>(*this);
}

void PlayerManagerComponent::OnDetached(Entity&) {
  tracker_.reset();
  static_cast<PlayerInfo&>(*this) = {};
  average_team_rank_ = average_team_level_ = std::nullopt;
  KillAutoswapTimer();
}

}  // namespace Vantor
