// Nodes that tell which battle is being fought, and what its players have brought.

#include "battle/battle_context.h"
#include "battle/campaign_utils.h"
#include "battle/flow/battle_manager.h"
#include "battle/tag_team/player_manager_component.h"
#include "battle/tag_team/squad_manager_component.h"
#include "content/configs/constants.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "player_model/rules/character_stats.h"
#include "script/node_kit.h"
#include "script/nodes/queries/query_nodes.h"

namespace Vantor {

namespace {

TextValue GetCurrentMapUid(KeptText& text) {
  const auto& battle = GameService::Get().BattleManager;
  return battle ? text.Give(battle->GetMapCmsId()) : TextValue();
}

int32_t GetLevelOfMission() {
  const auto& battle = GameService::Get().BattleManager;
  return battle && !battle->GetMissionUid().empty()
             ? CampaignUtils::GetMissionLevel(battle->GetMissionUid())
             : CampaignUtils::DEFAULT_MISSION_LEVEL;
}

/// In whole seconds; below 0 once the limit is passed.
int32_t GetMissionTimeLeft(int32_t limit) {
  const BattleContext* battle = GameService::GetSim().BattleContext.Get();
  const int32_t passed = battle ? battle->GetBattleTime() / 1000 : 0;
  return static_cast<int32_t>(static_cast<uint32_t>(limit) - static_cast<uint32_t>(passed));
}

TextValue GetTeamOfPlayer(KeptText& text, int32_t number) {
  const auto* player = PlayerManagerComponent::Find(number);
  return text.Give(std::string(Constants::TEAM_PREFIX) +
                   (player ? player->GetPlayerTeam() : Constants::TEAM_INVALID));
}

Entity* GetActiveTagTeamMember(int32_t number) {
  const auto* player = PlayerManagerComponent::Find(number);
  if (!player) {
    Debug::LogError(
        "[GetActiveTagTeamMemberNode] PlayerManager is null or has no PlayerManagerComponent!");
    return nullptr;
  }
  Entity* active = player->TagTeamInfo.GetActiveCharacter();
  if (!active) Debug::LogWarning("[GetActiveTagTeamMemberNode] No active tag team members found!");
  return active;
}

/// A row of the table of levels.
TextValue GetAverageLevelUid(KeptText& text, PlayerManagerComponent& player) {
  const auto uid = TarvoShared::CharacterStatsUtils::GetLevelUid(player.GetAverageTeamLevel());
  return uid.empty() ? TextValue() : text.Give(uid);
}

TextValue GetAverageLevelByNumber(KeptText& text, int32_t number) {
  if (auto* player = PlayerManagerComponent::Find(number)) return GetAverageLevelUid(text, *player);
  Debug::LogWarningFormat("[GetAverageTeamLevelNode] Player number {0} doesn't exit!", number);
  return {};
}

TextValue GetAverageLevelByMember(KeptText& text, Entity* member) {
  if (auto* player = PlayerManagerComponent::Of(member)) return GetAverageLevelUid(text, *player);
  Debug::LogWarning("[GetAverageTeamLevelNode] A TagTeam is empty!");
  return {};
}

const SquadManagerComponent* FindSquadOfPlayer(int32_t number) {
  const auto* player = PlayerManagerComponent::Find(number);
  return player ? player->GetAttachedEntity()->Get<SquadManagerComponent>() : nullptr;
}

TextValue GetNextSquadMember(KeptText& text, int32_t number) {
  const SquadManagerComponent* squad = FindSquadOfPlayer(number);
  return text.Give(squad ? squad->GetCharacterToSpawn() : "");
}

int32_t GetSizeOfSquad(int32_t number) {
  const SquadManagerComponent* squad = FindSquadOfPlayer(number);
  return squad ? squad->GetSquadSize() : 0;
}

const NodeFunction kMatchQueries[] = {
    {"CMS.GetCurrentMapUidNode", {}, GetCurrentMapUid, "Map Uid"},
    {"Battle.GetMissionLevelNode", {}, GetLevelOfMission, "Mission Level"},
    {"Battle.GetMissionTimeLeftNode", {"Time Limit"}, GetMissionTimeLeft, "Mission Time Left"},
    {"Entities.GetPlayerTeamNode", {"Player Number"}, GetTeamOfPlayer, "Team"},
    {"Entities.Characters.GetActiveTagTeamMemberNode",
     {"Player Number"},
     GetActiveTagTeamMember,
     "Entity"},
    {"Entities.AverageTeamLevelNode",
     {"Player Number"},
     GetAverageLevelByNumber,
     "Average Level Id"},
    {"Entities.GetAverageTeamLevelNode", {"Source"}, GetAverageLevelByMember, "Average Level Id"},
    {"Squads.GetNextSquadMemberNode", {"Player Number"}, GetNextSquadMember, "Character Uid"},
    {"Squads.GetSquadSizeNode", {"Player Number"}, GetSizeOfSquad, "Squad Size"},
};

}  // namespace

void AddMatchQueryNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Queries.{0}", kMatchQueries);
}

}  // namespace Vantor
