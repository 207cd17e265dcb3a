// Nodes that read the player's account, which needs a login, or values stored on the device.

#include <algorithm>

#include "content/schema/sheet_id.h"
#include "core/logging/debug.h"
#include "platform/system/preferences.h"
#include "player_meta/alliance_utils.h"
#include "player_meta/character_data_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_meta/shop_tabs.h"
#include "player_model/model/character_data.h"
#include "player_model/model/player_model.h"
#include "player_model/rules/reward_times.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/queries/query_nodes.h"

namespace Vantor {

namespace {

// Heroes

using HeroId = NameOf<SheetId::Characters>;

// Null both for an empty ID and for a hero that isn't unlocked. The empty ID is caught here, so
// callers need only one test for the two cases.
std::shared_ptr<TarvoShared::CharacterData> FindOwned(const HeroId& id) {
  return id.Get().empty() ? nullptr : PlayerMetaUtils::GetCharacterDataIfUnlocked(id.Get());
}

// A hero that isn't owned reaches CanRankUp as a null pointer. The temporary shared pointer lives
// until the whole expression ends, so the character stays alive during the call.
bool CanRankUpOwned(const HeroId& id) { return CharacterDataUtils::CanRankUp(FindOwned(id).get()); }
bool IsOwned(const HeroId& id) { return FindOwned(id) != nullptr; }

// An empty ID gives false without asking the account.
bool IsUnlockable(const HeroId& id) {
  return !id.Get().empty() && PlayerMetaUtils::IsCharacterUnlockable(id.Get());
}

// Gives 0 if the ID is empty or the hero isn't owned.
int32_t GetOwnedRank(const HeroId& id) {
  const auto character = FindOwned(id);
  return character ? character->Rank : 0;
}

// Fatigued means that an owned hero isn't eligible for the character reward. Without an owned hero
// the answer is false as well, so only the log tells the two apart.
bool IsFatigued(const HeroId& id) {
  if (const auto character = FindOwned(id)) {
    return !PlayerMetaUtils::IsCharacterRewardEligible(character.get());
  }
  // FindOwned returns null for two reasons, so the ID is tested again to log the right one.
  Debug::LogError(id.Get().empty()
                      ? "[IsCharacterFatiguedNode] Supplied character ID is not valid!"
                      : "[IsCharacterFatiguedNode] Supplied character is not unlocked!");
  return false;
}

// The position of the type in kSlots is the number passed to the account: "Weapon" gives 0,
// "Active" 2 and "Destiny" 4. Reordering the list would therefore count other items. The type must
// match exactly, including case. An unknown type or an empty ID logs a warning and gives 0.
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

// The player's progress

bool IsArenaSquadOwned(const NameOf<SheetId::Squads>& squad) {
  if (squad.Get().empty()) {
    Debug::LogError(
        "[SetArenaSquadNode] - SetSquad(): Squad ID Input value cannot be null or empty.");
    return false;
  }
  return PlayerMetaUtils::GetSquadDataIfUnlocked(squad.Get()) != nullptr;
}

// An empty ID counts as complete, the opposite of IsOperationComplete, where it gives false.
bool IsTutorialComplete(const NameOf<&kScript>& tutorial) {
  return tutorial.Get().empty() || PlayerMetaUtils::HasCompletedTutorial(tutorial.Get());
}

// Complete means ready to collect here. An empty ID logs a warning and isn't looked up.
bool IsOperationComplete(const TextValue& id) {
  if (!id.Get().empty()) return PlayerMetaUtils::IsOperationReadyToCollect(id.Get());
  Debug::LogWarning("[GetIsOperationCompleteNode] Operation ID is invalid!");
  return false;
}

int32_t GetMissionStarCount(const NameOf<SheetId::StoryMissions>& id) {
  if (!id.Get().empty()) return PlayerMetaUtils::GetMissionStars(id.Get());
  Debug::LogError("[GetMissionStarCountNode] - Null or Invalid MissionID supplied.");
  return 0;
}

// The player and its Arena data must exist when a script reads this.
bool HasPlayedArena() { return PlayerMetaUtils::GetPlayer()->Arena->DidCompleteFUE; }

bool IsStoreSoldOut(const NameOf<SheetId::Stores>& store) { return IsSoldOut(store.Get()); }

bool IsDailyCrateAvailable() {
  // UpdateTime runs before the last redemption and the time zone offset are read for the check.
  PlayerMetaUtils::UpdateTime();
  return TarvoShared::RewardUtils::IsDailyCrateEligible(
      PlayerMetaUtils::GetPlayerLastDailyCrateRedeemedTimestamp(),
      PlayerMetaUtils::GetTimeZoneOffset());
}

// Values stored on the device

int32_t GetPreference(const TextValue& key) { return Preferences::GetInt(key.Get()); }
// An empty key counts as not set, without a lookup.
bool HasPreference(const TextValue& key) {
  return !key.Get().empty() && Preferences::Has(key.Get());
}

// Each row holds a node's name, its input names in the order of the function's parameters, the
// function, and the name of the output. Scripts refer to nodes and ports by these strings, so
// changing one also means changing the content that uses it.
const NodeFunction kAccountQueries[] = {
    {"Player.CanCharacterRankUpNode", {"Character ID"}, CanRankUpOwned, "Can Rank Up"},
    {"Player.GetOwnedCharacterRankNode", {"Character ID"}, GetOwnedRank, "Rank"},
    {"Player.IsCharacterFatiguedNode", {"Character ID"}, IsFatigued, "Is Character Fatigued"},
    {"Player.IsCharacterUnlockableNode", {"Character ID"}, IsUnlockable, "Is Character Unlockable"},
    {"Player.IsCharacterUnlockedNode", {"Character ID"}, IsOwned, "Is Character Unlocked"},
    {"Player.GetCharacterUpgradeInventoryNode",
     {"Character ID", "Ability Type"},
     GetInventoryAmount,
     "Inventory Amount"},

    {"Features.IsAlliancesAvailableNode", {}, AllianceUtils::IsAllianceUnlocked, "Available"},
    {"Health.GetIsArenaSquadOwnedNode", {"Squad ID"}, IsArenaSquadOwned, "Is Owned"},
    {"Tutorials.IsTutorialCompleteNode", {"Tutorial ID"}, IsTutorialComplete, "Is Complete"},
    {"Movement.GetIsOperationCompleteNode", {"Operation ID"}, IsOperationComplete, "Is Complete"},
    {"Movement.GetMissionStarCountNode", {"Mission ID"}, GetMissionStarCount, "Star Count"},
    {"Player.HasPlayerPlayedArenaNode", {}, HasPlayedArena, "Has Played Arena"},
    {"Player.IsStoreSoldOutNode", {"Store"}, IsStoreSoldOut, "Is Sold Out"},
    {"Player.IsDailyCrateAvailableNode", {}, IsDailyCrateAvailable, "Daily Crate Available"},

    {"Player.GetPlayerPrefIntNode", {"Player Pref"}, GetPreference, "Value"},
    {"Player.IsPlayerPrefSetNode", {"Player Pref"}, HasPreference, "Is Pref Set"},
};

}  // namespace

// The first row is thus registered as "Vantor.Script.Nodes.Queries.Player.CanCharacterRankUpNode".
void AddAccountQueryNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Queries.{0}", kAccountQueries);
}

}  // namespace Vantor
