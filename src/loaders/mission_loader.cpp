#include "loaders/mission_loader.h"

#include "combat/entity_utils.h"
#include "entities/movement/location.h"
#include "game/game_service.h"
#include "match/battle_context.h"
#include "match/mission_component.h"
#include "teams/player_manager_component.h"
#include "teams/squad_manager_component.h"
#include "teams/tag_team_sim_manager.h"

namespace Vantor {

void MissionLoader::SetUpMission(Entity& entity) {
  entity.Attach<MissionComponent>();
  EntityUtils::AddToSimSystem(SystemId::Mission, entity);
  entity.Attach<LocationSimComponent>();
  GameService::GetSim().BattleContext->MissionEntity = &entity;
}

void MissionLoader::TearDownMission(Entity& entity) {
  EntityUtils::RemoveFromSimSystem(SystemId::Mission, entity);
  entity.Detach<MissionComponent>();
  GameService::GetSim().BattleContext->MissionEntity = {};
}

void PlayerManagerLoader::SetUpPlayerManager(Entity& entity, int player_number,
                                             std::string_view player_id, char player_team,
                                             std::span<Entity* const> characters,
                                             std::string_view squad, bool has_auto_revive) {
  SetUpPlayerManager(entity, has_auto_revive);
  entity.Get<SquadManagerComponent>()->Initialize(squad);
  FinishSetUpPlayerManager(entity, player_number, player_id, player_team, characters);
  // Only in the authoritative simulation: on a client, the system would confirm predicted swaps.
  EntityUtils::AddToSimSystem(SystemId::TagTeamSwap, entity);
}

void PlayerManagerLoader::SetUpPlayerManager(Entity& entity, bool has_auto_revive) {
  entity.Attach<LocationSimComponent>();
  entity.Attach<PlayerManagerComponent>().ShouldAutoReviveTagTeam = has_auto_revive;
  entity.Attach<SquadManagerComponent>();
}

void PlayerManagerLoader::FinishSetUpPlayerManager(Entity& entity, int player_number,
                                                   std::string_view player_id, char player_team,
                                                   std::span<Entity* const> characters) {
  GameService::GetSim().BattleContext->AddPlayerManager(player_number, entity);
  auto& player = *entity.Get<PlayerManagerComponent>();
  player.SetPlayerInfo(player_number, player_id, player_team);
  player.TagTeamInfo = {};
  for (Entity* character : characters) {
    TagTeamSimManager::AddEntityToTagTeam(player.TagTeamInfo, *character);
  }
  player.Initialize();
}

void PlayerManagerLoader::TearDownPlayerManager(Entity& entity) {
  const int player_number = entity.Get<PlayerManagerComponent>()->PlayerNumber;
  EntityUtils::RemoveFromSimSystem(SystemId::TagTeamSwap, entity);
  entity.Detach<LocationSimComponent>();
  entity.Detach<PlayerManagerComponent>();
  entity.Detach<SquadManagerComponent>();
  GameService::GetSim().BattleContext->RemovePlayerManager(player_number);
}

}  // namespace Vantor
