// Nodes that ask about the player's account and device, and about the players of the battle.

#include "battle/tag_team/player_manager_component.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "platform/system/preferences.h"
#include "player_meta/character_data_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/character_data.h"
#include "player_model/model/player_model.h"
#include "player_model/rules/reward_times.h"
#include "script/node_kit.h"
#include "script/nodes/missions/mission_nodes.h"

namespace Vantor {
namespace {

// The account

using HeroId = NameOf<SheetId::Characters>;

std::shared_ptr<TarvoShared::CharacterData> FindOwned(const HeroId& id) {
  return id.Get().empty() ? nullptr : PlayerMetaUtils::GetCharacterDataIfUnlocked(id.Get());
}

bool CanRankUpOwned(const HeroId& id) { return CharacterDataUtils::CanRankUp(FindOwned(id).get()); }
bool IsOwned(const HeroId& id) { return FindOwned(id) != nullptr; }

bool IsUnlockable(const HeroId& id) {
  return !id.Get().empty() && PlayerMetaUtils::IsCharacterUnlockable(id.Get());
}

int32_t GetOwnedRank(const HeroId& id) {
  const auto character = FindOwned(id);
  return character ? character->Rank : 0;
}

bool IsFatigued(const HeroId& id) {
  if (const auto character = FindOwned(id)) {
    return !PlayerMetaUtils::IsCharacterRewardEligible(character.get());
  }
  Debug::LogError(id.Get().empty()
                      ? "[IsCharacterFatiguedNode] Supplied character ID is not valid!"
                      : "[IsCharacterFatiguedNode] Supplied character is not unlocked!");
  return false;
}

int32_t GetInventoryAmount(const HeroId& id, const TextValue& type) {
  constexpr std::string_view kSlots[] = {"Weapon", "Armor", "Active", "Passive", "Destiny"};
  const auto slot = std::ranges::find(kSlots, type.Get());
  if (!id.Get().empty() && slot != std::end(kSlots)) {
    return PlayerMetaUtils::GetNumOwnedCharacterUpgradeItems(id.Get(),
                                                             static_cast<int>(slot - kSlots));
  }
  Debug::LogWarningFormat(LogChannel::Script,
                          "[GetCharacterUpgradeInventoryNode] No inventory found for {0}",
                          type.Get());
  return 0;
}

bool HasPlayedArena() { return PlayerMetaUtils::GetPlayer()->Arena->DidCompleteFUE; }

bool IsDailyCrateAvailable() {
  PlayerMetaUtils::UpdateTime();
  return TarvoShared::RewardUtils::IsDailyCrateEligible(
      PlayerMetaUtils::GetPlayerLastDailyCrateRedeemedTimestamp(),
      PlayerMetaUtils::GetTimeZoneOffset());
}

// The device

int32_t GetPreference(const TextValue& key) { return Preferences::GetInt(key.Get()); }
bool HasPreference(const TextValue& key) {
  return !key.Get().empty() && Preferences::Has(key.Get());
}

// The battle

int32_t GetPlayerCount() { return static_cast<int32_t>(PlayerManagerComponent::GetAll().size()); }

ListValue<int32_t> GetAllPlayerNumbers() {
  auto numbers = ListValue<int32_t>::Create();
  for (const auto* player : PlayerManagerComponent::GetAll())
    numbers->push_back(player->PlayerNumber);
  return numbers;
}

int32_t GetLocalPlayerNumber() {
  const PlayerManagerComponent* player = PlayerManagerComponent::GetLocal();
  return player ? player->PlayerNumber : -1;
}

bool IsLocalPlayerNumber(int32_t number) { return number >= 0 && number == GetLocalPlayerNumber(); }

int32_t GetPlayerNumberForCharacter(Self self) {
  const auto* character = ComponentOf<CharacterComponent>(self.Entity);
  return character ? character->PlayerNumber : -1;
}

/// What is no character is neither in nor out.
template <bool is_active>
bool IsTagged(Self self) {
  const auto* character = ComponentOf<CharacterComponent>(self.Entity);
  return character && character->IsActive == is_active;
}

ListValue<Entity*> GetTeamMembers(int32_t number) {
  auto members = ListValue<Entity*>::Create();
  if (const PlayerManagerComponent* player = PlayerManagerComponent::Find(number)) {
    for (const EntityHandle& member : player->TagTeamInfo.Characters)
      members->push_back(member.Get());
  }
  return members;
}

int32_t GetTeamSize(int32_t number) {
  const PlayerManagerComponent* player = PlayerManagerComponent::Find(number);
  return player ? static_cast<int32_t>(player->TagTeamInfo.Characters.size()) : 0;
}

int32_t GetLocalTeamSize() { return GetTeamSize(GetLocalPlayerNumber()); }

// clang-format off
const NodeFunction kPlayerQueries[] = {
    {"CanCharacterRankUpNode", {"Character ID"}, CanRankUpOwned, "Can Rank Up"},
    {"GetOwnedCharacterRankNode", {"Character ID"}, GetOwnedRank, "Rank"},
    {"IsCharacterFatiguedNode", {"Character ID"}, IsFatigued, "Is Character Fatigued"},
    {"IsCharacterUnlockableNode", {"Character ID"}, IsUnlockable, "Is Character Unlockable"},
    {"IsCharacterUnlockedNode", {"Character ID"}, IsOwned, "Is Character Unlocked"},
    {"GetCharacterUpgradeInventoryNode", {"Character ID", "Ability Type"}, GetInventoryAmount,
     "Inventory Amount"},
    {"HasPlayerPlayedArenaNode", {}, HasPlayedArena, "Has Played Arena"},
    {"IsDailyCrateAvailableNode", {}, IsDailyCrateAvailable, "Daily Crate Available"},

    {"GetPlayerPrefIntNode", {"Player Pref"}, GetPreference, "Value"},
    {"IsPlayerPrefSetNode", {"Player Pref"}, HasPreference, "Is Pref Set"},

    {"GetAllPlayerNumbersNode", {}, GetAllPlayerNumbers, "Player Numbers"},
    {"GetLocalPlayerNumberNode", {}, GetLocalPlayerNumber, "Player Number"},
    {"GetNumberOfPlayersNode", {}, GetPlayerCount, "Player Count"},
    {"GetPlayerNumberForCharacterNode", {"Entity"}, GetPlayerNumberForCharacter, "Player Number"},
    {"IsLocalPlayerNumberNode", {"Player Number"}, IsLocalPlayerNumber, "Local Player Number"},
    {"Teams.IsTaggedInNode", {"Entity"}, IsTagged<true>, "Active"},
    {"Teams.IsTaggedOutNode", {"Entity"}, IsTagged<false>, "Inactive"},
    {"Teams.PlayerTagTeamCharactersNode", {"Player Number"}, GetTeamMembers, "Team Members"},
    {"Teams.PlayerTagTeamSizeNode", {"Player Number"}, GetTeamSize, "Team Size"},
    {"Teams.PlayerTeamSizeNode", {}, GetLocalTeamSize, "Team Size"},
};
// clang-format on

}  // namespace

void AddPlayerQueryNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Queries.Player.{0}", kPlayerQueries);
}

}  // namespace Vantor
