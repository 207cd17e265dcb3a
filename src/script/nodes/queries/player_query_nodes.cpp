// Nodes for the players of a battle, their teams and troops. For a missing player they return a
// default, such as 0 or "team_x".

#include "content/configs/constants.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "player_model/rules/character_stats.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/queries/query_nodes.h"
#include "teams/player_manager_component.h"
#include "teams/squad_manager_component.h"

namespace Vantor {

namespace {

// Players

int32_t GetPlayerCount() { return static_cast<int32_t>(PlayerManagerComponent::GetAll().size()); }

ListValue<int32_t> GetAllPlayerNumbers() {
  auto numbers = ListValue<int32_t>::Create();
  for (const auto* player : PlayerManagerComponent::GetAll()) {
    numbers->push_back(player->PlayerNumber);
  }
  return numbers;
}

// Returns -1 if there is no local player, a number that `IsLocalPlayerNumber` refuses.
int32_t GetLocalPlayerNumber() {
  const PlayerManagerComponent* player = PlayerManagerComponent::GetLocal();
  return player ? player->PlayerNumber : -1;
}

// Without the check for a negative number, -1 would count as local while there is no local player,
// since `GetLocalPlayerNumber` then returns -1 as well.
bool IsLocalPlayerNumber(int32_t number) { return number >= 0 && number == GetLocalPlayerNumber(); }

int32_t GetPlayerNumberForCharacter(Self self) {
  const auto* character = ComponentOf<CharacterComponent>(self.Entity);
  return character ? character->PlayerNumber : -1;
}

// Both cases get the prefix, so a missing player yields a full team name too. The joined string is
// a temporary, so it is handed to `text`, which provides the returned value.
TextValue GetTeamOfPlayer(KeptText& text, int32_t number) {
  const auto* player = PlayerManagerComponent::Find(number);
  return text.Give(std::string(Constants::TEAM_PREFIX) +
                   (player ? player->GetPlayerTeam() : Constants::TEAM_INVALID));
}

// Tag teams

/// False for entities that aren't characters.
template <bool is_active>
bool IsTagged(Self self) {
  // Entities without a `CharacterComponent` fail both versions, so for them `IsTagged<false>` is
  // not the opposite of `IsTagged<true>`.
  const auto* character = ComponentOf<CharacterComponent>(self.Entity);
  return character && character->IsActive() == is_active;
}

// Returns a new list with one entry per handle, so its length equals `GetTeamSize` for the same
// player. An unknown player gives an empty list, not null.
ListValue<Entity*> GetTeamMembers(int32_t number) {
  auto members = ListValue<Entity*>::Create();
  if (const PlayerManagerComponent* player = PlayerManagerComponent::Find(number)) {
    for (const EntityHandle& member : player->TagTeamInfo.Characters) {
      members->push_back(member.Get());
    }
  }
  return members;
}

int32_t GetTeamSize(int32_t number) {
  const PlayerManagerComponent* player = PlayerManagerComponent::Find(number);
  return player ? static_cast<int32_t>(player->TagTeamInfo.Characters.size()) : 0;
}

// Without a local player this looks up player -1.
int32_t GetLocalTeamSize() { return GetTeamSize(GetLocalPlayerNumber()); }

Entity* GetActiveTagTeamMember(int32_t number) {
  const auto* player = PlayerManagerComponent::Find(number);
  // An unknown player is logged as an error, a team without an active character only as a warning.
  // Both give null, so the result alone does not tell them apart.
  if (!player) {
    Debug::LogError(
        "[GetActiveTagTeamMemberNode] PlayerManager is null or has no PlayerManagerComponent!");
    return nullptr;
  }
  Entity* active = player->TagTeamInfo.GetActiveCharacter();
  if (!active) Debug::LogWarning("[GetActiveTagTeamMemberNode] No active tag team members found!");
  return active;
}

/// The uid of the content row for the team's average level; null if there is none.
TextValue GetAverageLevelUid(KeptText& text, PlayerManagerComponent& player) {
  const auto uid = TarvoShared::CharacterStatsUtils::GetLevelUid(player.GetAverageTeamLevel());
  return uid.empty() ? TextValue() : text.Give(uid);
}

// Null has two causes: no such player, which is logged, and a level without a uid, which is not.
TextValue GetAverageLevelByNumber(KeptText& text, int32_t number) {
  if (auto* player = PlayerManagerComponent::Find(number)) return GetAverageLevelUid(text, *player);
  Debug::LogWarningFormat("[GetAverageTeamLevelNode] Player number {0} doesn't exit!", number);
  return {};
}

// Like `GetAverageLevelByNumber`, but finds the player through an entity instead of a number.
TextValue GetAverageLevelByMember(KeptText& text, Entity* member) {
  if (auto* player = PlayerManagerComponent::Of(member)) return GetAverageLevelUid(text, *player);
  Debug::LogWarning("[GetAverageTeamLevelNode] A TagTeam is empty!");
  return {};
}

// Squads

TextValue GetNextSquadMember(KeptText& text, int32_t number) {
  // A missing squad gives an empty text, unlike the average level functions above, which give
  // null.
  const SquadManagerComponent* squad = SquadManagerComponent::Find(number);
  return text.Give(squad ? squad->GetCharacterToSpawn() : "");
}

int32_t GetSizeOfSquad(int32_t number) {
  const SquadManagerComponent* squad = SquadManagerComponent::Find(number);
  return squad ? squad->GetSquadSize() : 0;
}

// Each row holds the end of the type name, the names of the inputs, the function and the name of
// its output. The inputs match the function's parameters in order; `KeptText` is not an input and
// has no name here. Scripts in the content find types and ports by these names, so changing one
// breaks the scripts that use it. A `Self` parameter falls back to the script's own entity if the
// input is not set.
const NodeFunction kPlayerQueries[] = {
    {"Player.GetAllPlayerNumbersNode", {}, GetAllPlayerNumbers, "Player Numbers"},
    {"Player.GetLocalPlayerNumberNode", {}, GetLocalPlayerNumber, "Player Number"},
    {"Player.GetNumberOfPlayersNode", {}, GetPlayerCount, "Player Count"},
    {"Player.GetPlayerNumberForCharacterNode",
     {"Entity"},
     GetPlayerNumberForCharacter,
     "Player Number"},
    {"Player.IsLocalPlayerNumberNode",
     {"Player Number"},
     IsLocalPlayerNumber,
     "Local Player Number"},
    {"Entities.GetPlayerTeamNode", {"Player Number"}, GetTeamOfPlayer, "Team"},

    {"Player.Teams.IsTaggedInNode", {"Entity"}, IsTagged<true>, "Active"},
    {"Player.Teams.IsTaggedOutNode", {"Entity"}, IsTagged<false>, "Inactive"},
    {"Player.Teams.PlayerTagTeamCharactersNode", {"Player Number"}, GetTeamMembers, "Team Members"},
    {"Player.Teams.PlayerTagTeamSizeNode", {"Player Number"}, GetTeamSize, "Team Size"},
    {"Player.Teams.PlayerTeamSizeNode", {}, GetLocalTeamSize, "Team Size"},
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

// The first column replaces `{0}`, so the last row becomes
// `Vantor.Script.Nodes.Queries.Squads.GetSquadSizeNode`.
void AddPlayerQueryNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Queries.{0}", kPlayerQueries);
}

}  // namespace Vantor
