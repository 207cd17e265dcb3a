#include "network/battle/player_join_manager.h"

#include <algorithm>
#include <array>

#include "battle/flow/battle_manager.h"
#include "battle/match/battle_match_info.h"
#include "content/configs/constants.h"
#include "core/logging/debug.h"
#include "core/utils/sim_rand.h"
#include "entities/characters/character_component.h"
#include "entities/characters/group_component.h"
#include "entities/entity_asset_manager.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "loaders/character_sim_loader.h"
#include "loaders/mission_loader.h"
#include "loaders/sim_map.h"
#include "network/battle/battle_network_manager.h"

namespace Vantor {

/// What nameless players are called, by side.
static std::string GetPlaceholderName(char team, int player_number) {
  constexpr std::array<const char*, 3> kTeamA = {"Alder", "Birch", "Cedar"};
  constexpr std::array<const char*, 3> kTeamB = {"Moss", "Nettle", "Osier"};
  const auto place = static_cast<size_t>(player_number / 2) % kTeamA.size();
  return team == Constants::TEAM_A ? kTeamA[place] : kTeamB[place];
}

std::string BattlePlayerInfo::ToString() const {
  return Format("PlayerNumber:{0} Id:{1} Characters:{2} Squad:{3}", PlayerNumber, PlayerId,
                PlayerJoinManager::FormatCharacterSelection(*this), Squad.empty() ? "null" : Squad);
}

std::string PlayerJoinManager::FormatCharacterSelection(
    const BattlePlayerSelectionInfo& selection) {
  std::string uids;
  for (const auto& character : selection.Characters) {
    if (!uids.empty()) uids += ",";
    uids += character->Uid.value_or("");
  }
  return uids;
}

const BattlePlayerInfo* PlayerJoinManager::GetPlayer(int player_number) const {
  const auto found = std::ranges::find(players_, player_number, &BattlePlayerInfo::PlayerNumber);
  return found != players_.end() ? &*found : nullptr;
}

bool PlayerJoinManager::AddLocalPlayer(std::string_view player_id) {
  const PlayerSelections& selections = network_.GetBattle().GetSelectionInfo();
  const auto own = std::ranges::find(selections, player_id, &BattlePlayerSelectionInfo::PlayerId);
  if (own == selections.end() || own->Characters.empty()) {
    Debug::LogErrorFormat("player selection message not found playerId:{0}", player_id);
    return false;
  }
  Join({*own});
  return true;
}

void PlayerJoinManager::AddBot(BattlePlayerSelectionInfo selection) {
  selection.PlayerId.clear();
  Join({std::move(selection), -1, /*PlayerControllerId=*/-1});
}

void PlayerJoinManager::Join(BattlePlayerInfo player) {
  Debug::LogInfoFormat("Character Selection playerId:{0}, characters:{1}", player.PlayerId,
                       FormatCharacterSelection(player));
  const SimScope scope(NetworkManager::IsAuthoritativeSim(/*is_client_sim=*/false));
  player.PlayerNumber = GetPlayerCount();
  const char team = ChooseTeam(player.PlayerNumber);
  if (player.PlayerName.empty()) player.PlayerName = GetPlaceholderName(team, player.PlayerNumber);
  players_.push_back(std::move(player));
  SpawnPlayer(players_.back(), team);
}

char PlayerJoinManager::ChooseTeam(int player_number) {
  if (!is_reversed_) {
    is_reversed_ = network_.GetBattle().GetMatchInfo()->IsBotMatch &&
                   Service::GetSim().GetSimRand().Range(0, 2) == 1;
  }
  const bool is_second = player_number % 2 == 1;
  return is_second != *is_reversed_ ? Constants::TEAM_A : Constants::TEAM_B;
}

void PlayerJoinManager::SpawnPlayer(BattlePlayerInfo& player, char team) {
  const std::string side = std::string(Constants::TEAM_PREFIX) + team;
  const ActionPoint* start =
      GameService::GetSim().Map->GetActionPointManager().GetRandomStartPosition(side);
  if (!start) Debug::LogErrorFormat("No available start positions for team: {0}", side);

  std::vector<Entity*> heroes;
  for (const auto& data : player.Characters) {
    Entity& hero = Service::GetAssetManager().CreateEntity();
    CharacterSimLoader::SetUpCharacter(hero, data->Uid.value_or(""),
                                       start ? start->GetPosition() : Vector3(),
                                       start ? start->GetRotation() : Quaternion());
    auto& character = *hero.Get<CharacterComponent>();
    character.PlayerNumber = player.PlayerNumber;
    character.PlayerId = player.PlayerId;
    character.PlayerName = player.PlayerName;
    character.Data = data;
    hero.GetOrAttach<GroupComponent>().Initialize(std::string(Constants::GROUP_PREFIX) + team);
    CharacterSimLoader::FinishSetupCharacter(hero, /*is_player=*/true);
    heroes.push_back(&hero);
    if (player.IsBotControlled()) SendSimEvent(EventId::PlayerBotReady, hero);
  }
  PlayerManagerLoader::SetUpPlayerManager(Service::GetAssetManager().CreateEntity(),
                                          player.PlayerNumber, player.PlayerId, team, heroes,
                                          player.Squad, /*has_auto_revive=*/true);
  // Without a network nobody else tells whose hero that is.
  if (!player.IsBotControlled()) heroes.front()->Get<CharacterComponent>()->StartLocalPlayer();
}

}  // namespace Vantor
