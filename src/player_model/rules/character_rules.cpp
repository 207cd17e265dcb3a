/*
 * Turns shards, soft currency and items into characters, ranks, levels and slot tiers. Prices and
 * limits come from content rows, and a missing row for the next rank, level or tier marks the end
 * of the progress. Purchases check the row, the price and the player's funds before they change
 * anything, then deduct, post an update and track operations. Experience leads to levels, levels
 * open slots at tier 1, and upgrades raise the slots from there.
 */
#include "player_model/rules/character_rules.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/economy_sheets.h"
#include "platform/text/format.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/player_model_updated_event.h"
#include "player_model/context/shared_context.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/account_rules.h"
#include "player_model/rules/character_stats.h"
#include "player_model/rules/content_rows.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/passive_abilities.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/team_rules.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

using Pellix::Format;
using Pellix::Row;

static const Row& GetCharacterRow(std::string_view character) {
  return GetContent().GetRow(SheetId::Characters, character);
}

namespace {

/// The price of unlocking a character, or of a rank.
struct RankPrice {
  // The row is that of the rank to be reached: going from rank 3 to 4 costs what row 4 says, and
  // unlocking costs what row 1 says.
  RankPrice(std::string_view character, const Row& rank)
      : Shard(CharacterStatsUtils::GetCharacterShardType(character)),
        Shards(rank.GetInt(CharacterRankTableColumnId::Shards)),
        SoftCurrency(rank.GetInt(CharacterRankTableColumnId::Currency)) {}

  bool CanBePaidBy(const PlayerModel& player) const {
    return HasEnoughResources(player, Shard, Shards) && HasEnoughSoftCurrency(player, SoftCurrency);
  }

  // Belongs before any deduction, so that an amount which content got wrong stops the purchase
  // while the player is still unchanged.
  void Validate() const {
    ValidateAmount(Shards);
    ValidateAmount(SoftCurrency);
  }

  void DeductFrom(PlayerModel& player) const {
    // The two deductions are separate steps. Callers confirm `CanBePaidBy` first, so that the
    // shards are not taken when the currency falls short.
    DeductResource(player, Shard, Shards);
    DeductResource(player, ConstantUtils::Get(GameConstants::SOFT_CURRENCY), SoftCurrency);
  }

  std::string_view Shard;
  int32_t Shards;
  int32_t SoftCurrency;
};

}  // namespace

static std::string_view GetAvatar(std::string_view character) {
  // An empty result means that the character has no avatar; callers then skip the avatar.
  return GetCharacterRow(character).GetString(CharactersColumnId::Avatar, "");
}

void ValidateNewCharacter(std::string_view character) {
  if (!GetAvatar(character).empty()) ValidateAvatar(GetAvatar(character));
}

void AddCharacter(PlayerModel& player, std::string_view character) {
  // Whether the player already has the character is not checked here; `UnlockCharacter` does that
  // before it gets this far. Posting the update is left to the caller too.
  if (!GetAvatar(character).empty()) UnlockAvatar(*player.AccountDetails, GetAvatar(character));
  player.Characters.Set(character, CharacterData::Create(character));
}

void UnlockCharacter(PlayerModel& player, std::string_view character) {
  // Throws with the character filled in for {0}; the message is only formatted when a condition
  // fails.
  const auto require = [&](bool is_met, std::string_view problem) {
    if (is_met) return;
    throw FatalException(GameStatus::FailedUnlockCharacter, Format(problem, character));
  };
  require(!player.Characters.ContainsKey(character), "Character already unlocked {0}");
  require(CharacterStatsUtils::IsCollectible(character), "Character is not collectible {0}");
  // Has to come before the price, which would otherwise be read from a missing row.
  require(GetRankRow(1).Exists(), "Unlock rank not found");
  const RankPrice price(character, GetRankRow(1));
  price.Validate();
  require(price.CanBePaidBy(player), "Not enough resources to unlock {0}");
  // The last check before payment: a problem with the avatar must surface while the player still
  // has the shards.
  ValidateNewCharacter(character);

  price.DeductFrom(player);
  AddCharacter(player, character);
  PostUpdate(PlayerModelUpdateType::UnlockedCharacter, character);
  TrackOperation(player, OperationTypes::COLLECT_ANY_CHARACTER);
  TrackOperation(player, OperationTypes::COLLECT_CHARACTER_ROLE,
                 GetCharacterRow(character).GetString(CharactersColumnId::Role, ""));
}

bool IsCharacterUnlockable(const PlayerModel& player, std::string_view character) {
  // Covers ownership and price only; whether the character is collectible is left to
  // `UnlockCharacter`. The empty name is ruled out first, so no content is looked up for it.
  return !character.empty() && !player.Characters.ContainsKey(character) &&
         RankPrice(character, GetRankRow(1)).CanBePaidBy(player);
}

void RankUpCharacter(PlayerModel& player, std::string_view character) {
  CharacterData& data = GetCharacter(player, character);
  // A rank at the limit of `int32_t` stays there instead of overflowing, and the row lookup
  // decides what happens.
  const Row& next = GetRankRow(Portway::SharedUtils::AddSaturated(data.Rank, 1));
  if (!next.Exists()) {
    throw FatalException(GameStatus::FailedRankUpCharacter,
                         Format("Next rank not found for {0} at {1}", character, data.Rank));
  }
  const RankPrice price(character, next);
  price.Validate();
  if (!price.CanBePaidBy(player)) {
    throw FatalException(GameStatus::FailedRankUpCharacter,
                         Format("Not enough resources to rankUp {0}", character));
  }
  price.DeductFrom(player);
  // `data` refers to the player's own record, so this is the actual change. It follows the
  // payment, and a refused rank up leaves the rank as it was.
  data.Rank++;
  PostUpdate(PlayerModelUpdateType::RankedUpCharacter, character);
  TrackOperation(player, OperationTypes::RANK_UP_CHARACTER_ROLE,
                 GetCharacterRow(character).GetString(CharactersColumnId::Role, ""));
}

int32_t GetXpItemAmountOwned(const PlayerModel& player) {
  return player.Inventory->GetQuantity(ConstantUtils::Get(GameConstants::XP_CURRENCY));
}

bool HasEnoughXpItems(const PlayerModel& player, int32_t items) {
  return GetXpItemAmountOwned(player) >= items;
}

void ApplyXpItemsToCharacter(PlayerModel& player, std::string_view character, int32_t items) {
  if (!HasEnoughXpItems(player, items)) {
    throw FatalException(GameStatus::FailedApplyXpItemsToCharacter,
                         Format("Not enough xp items available! Number of xp items available: {0} "
                                "Number of xp items requested: {1}",
                                GetXpItemAmountOwned(player), items));
  }
  // Runs before the items are taken, so that an exception, such as the one for negative
  // experience, costs nothing. With 100 experience per item, 3 items give 300; a product too large
  // for `int32_t` stops at its limit instead of turning negative.
  AddXpToCharacter(player, character,
                   Portway::SharedUtils::MultiplySaturated(
                       items, ConstantUtils::Get(GameConstants::XP_PER_UNIT_CURRENCY)));
  DeductResource(player, ConstantUtils::Get(GameConstants::XP_CURRENCY), items);
}

void AddXpToCharacter(PlayerModel& player, std::string_view character, int32_t xp) {
  if (xp < 0) {
    throw FatalException(GameStatus::FailedAddXpToCharacter, "Attempted to add negative xp");
  }
  CharacterData& data = GetCharacter(player, character);
  // Stored before the level is looked at, so experience keeps adding up at the last level or while
  // it is short of the cost.
  data.Xp = Portway::SharedUtils::AddSaturated(data.Xp, xp);
  PostUpdate(PlayerModelUpdateType::AddedCharacterXP, character);
  const Row& next = GetLevelRow(Portway::SharedUtils::AddSaturated(data.Level, 1));
  const int32_t cost = next.GetInt(CharacterLevelTableColumnId::Xp);
  // A missing row means that there is no higher level, whatever cost was read from it.
  if (!next.Exists() || data.Xp < cost) return;
  // Happens once per call. With a cost of 100 and 250 experience, the character gains one level,
  // and the surplus waits for the next call even if it would pay for another.
  data.LevelUp(cost);
  PostUpdate(PlayerModelUpdateType::IncreasedCharacterLevel, character);
  data.NextRewardEligibleTimestamp = 0;
  data.EnergyCostAddMod = 0;
  // Must follow `LevelUp`, because slots are compared with the new level.
  TryUnlockCharacterSlots(data);
}

// Slots.

static const Row& GetSlotRow(std::string_view character, int slot) {
  const auto slots = GetCharacterRow(character).GetStringArray(CharactersColumnId::UpgradeSlots);
  // A slot is an index into the character's list of slots. One outside it gives the missing row
  // instead of an exception, so callers can choose: `GetCharacterSlotType` throws,
  // `TryUnlockCharacterSlots` skips the slot.
  if (slot < 0 || slot >= static_cast<int>(slots.size())) return Row::GetMissing();
  return GetContent().GetRow(SheetId::CharacterUpgradeSlot, slots[slot]);
}

std::string_view GetCharacterSlotType(std::string_view character, int slot) {
  const Row& row = GetSlotRow(character, slot);
  if (!row.Exists()) {
    throw FatalException(GameStatus::FailedUpgradeSlotCharacter,
                         Format("invalid slot {0} for {1}", slot, character));
  }
  return row.GetString(CharacterUpgradeSlotColumnId::Type, "");
}

int32_t GetCharacterSlotUpgradeCost(const PlayerModel& player, const CharacterData& character,
                                    int slot) {
  const std::string_view type = GetCharacterSlotType(View(character.Uid), slot);
  // The row describes the tier to be reached: a slot at tier 1 pays the cost in row 2 of its type.
  // Without such a row the slot can't be raised further, and the call throws.
  const int32_t next = Portway::SharedUtils::AddSaturated(character.GetSlotTier(slot), 1);
  const Row& tier = GetUpgradeTierRow(type, next);
  if (!tier.Exists()) {
    throw FatalException(
        GameStatus::FailedUpgradeSlotCharacter,
        Format("Next tier invalid ({0}) for {1}on slot {2}", next, View(character.Uid), slot));
  }
  return PassiveAbilityUtils::GetModifiedUpgradeCost(
      PassiveAbilityUtils::GetAllActiveModifiers(player),
      tier.GetInt(UpgradeSlotsTierTableColumnId::Cost));
}

bool IsValidCharacterUpgradeItem(std::string_view character, std::string_view slot_type,
                                 std::string_view item) {
  const Pellix::ContentDatabase& content = GetContent();
  const Row& item_row = content.GetRow(SheetId::InventoryItems, item);
  // An item that content lacks has no type, so it is refused here as well.
  if (item_row.GetString(InventoryItemsColumnId::Type) !=
      ConstantUtils::Get(GameConstants::ITEM_TYPE_UPGRADE)) {
    return false;
  }
  const Row& upgrade = content.GetRow(SheetId::CharacterUpgrades,
                                      item_row.GetString(InventoryItemsColumnId::ItemRefUid, ""));
  // A missing restriction of the upgrade matches everything.
  const auto fits = [&](Pellix::Column column, std::string_view value) {
    // The wanted value doubles as the default for an empty cell, which makes the comparison hold.
    return upgrade.GetString(column, value) == value;
  };
  const auto types = upgrade.GetStringArray(CharacterUpgradesColumnId::Types);
  // `Exists` is essential: a missing row has no restrictions, and would otherwise fit every slot
  // and character.
  return upgrade.Exists() &&
         (types.empty() || std::find(types.begin(), types.end(), slot_type) != types.end()) &&
         fits(CharacterUpgradesColumnId::CharacterUid, character) &&
         fits(CharacterUpgradesColumnId::Role,
              GetCharacterRow(character).GetString(CharactersColumnId::Role, ""));
}

/// Whether the upgrade item is not restricted to some types of slots.
static bool FitsEverySlot(std::string_view item) {
  const std::string_view upgrade =
      GetContent().GetString(item, InventoryItemsColumnId::ItemRefUid, "");
  // The list is also empty for an item without an upgrade row, so this only tells something about
  // items that passed `IsValidCharacterUpgradeItem`.
  return GetContent().GetStringArray(upgrade, CharacterUpgradesColumnId::Types).empty();
}

/// Items that fit every slot come last, so that more specific ones are used first.
static RecordList<InventoryItem> GetOwnedUpgradeItems(const PlayerModel& player,
                                                      std::string_view character, int slot) {
  // Throws for an invalid slot, even if the player owns no items.
  const std::string_view type = GetCharacterSlotType(character, slot);
  RecordList<InventoryItem> items;
  for (const auto& [uid, item] : player.Inventory->Items) {
    // Inventory entries can remain with a quantity of zero; those must not be offered for an
    // upgrade.
    if (item->Quantity > 0 && IsValidCharacterUpgradeItem(character, type, uid)) {
      items.push_back(item);
    }
  }
  // Items for certain slot types move to the front, and each group keeps its inventory order. If A
  // and C fit every slot while B and D don't, A, B, C, D becomes B, D, A, C, and
  // `GetOwnedCharacterUpgradeItem` picks B.
  std::stable_partition(items.begin(), items.end(),
                        [](const auto& item) { return !FitsEverySlot(View(item->Uid)); });
  return items;
}

std::string_view GetOwnedCharacterUpgradeItem(const PlayerModel& player, std::string_view character,
                                              int slot) {
  const auto items = GetOwnedUpgradeItems(player, character, slot);
  return items.empty() ? "" : View(items.front()->Uid);
}

int32_t GetNumOwnedCharacterUpgradeItems(const PlayerModel& player, std::string_view character,
                                         int slot) {
  int32_t count = 0;
  for (const auto& item : GetOwnedUpgradeItems(player, character, slot)) {
    // Counts pieces, not entries: quantities of 3 and 2 give 5. Very large sums stop at the limit
    // of `int32_t`.
    count = Portway::SharedUtils::AddSaturated(count, item->Quantity);
  }
  return count;
}

int32_t UpgradeCharacterSlot(PlayerModel& player, std::string_view character, int slot,
                             std::string_view item) {
  CharacterData& data = GetCharacter(player, character);
  // Must be read before `UpgradeSlot`, since the cost depends on the current tier; afterwards it
  // would be the price of the tier after that. The same value is checked, deducted and returned.
  const int32_t cost = GetCharacterSlotUpgradeCost(player, data, slot);
  ValidateAmount(cost);
  if (!HasEnoughSoftCurrency(player, cost)) {
    throw FatalException(
        GameStatus::FailedUpgradeSlotCharacter,
        Format("Not enough resources to upgrade slot {0} of {1}", slot, character));
  }
  if (!IsValidCharacterUpgradeItem(character, GetCharacterSlotType(character, slot), item)) {
    throw FatalException(
        GameStatus::FailedUpgradeSlotCharacter,
        Format("Invalid item ({0}) used on slot{1} for {2}", item, slot, character));
  }
  data.UpgradeSlot(slot);
  DeductResource(player, ConstantUtils::Get(GameConstants::SOFT_CURRENCY), cost);
  DeductResource(player, item, 1);
  PostUpdate(PlayerModelUpdateType::IncreasedAbilityLevel, character);
  TrackOperation(player, OperationTypes::APPLY_ABILITY_UPGRADE);
  return cost;
}

void TryUnlockCharacterSlots(CharacterData& character) {
  // A character without slot tiers has nothing to open.
  if (!character.SlotTiers) return;
  bool has_opened = false;
  int slot = 0;
  for (int32_t& tier : *character.SlotTiers) {
    // The index advances before anything is skipped, so it stays in step with the tiers.
    const Row& row = GetSlotRow(View(character.Uid), slot++);
    // Tier 0 is a closed slot, and only those are touched, so calling this again changes nothing.
    // At level 10, with unlock levels 1, 10 and 20, tiers 2, 0, 0 become 2, 1, 0.
    if (tier != 0 || !row.Exists() ||
        character.Level < row.GetInt(CharacterUpgradeSlotColumnId::UnlockLevel)) {
      continue;
    }
    tier = 1;
    has_opened = true;
  }
  // One update covers all the slots opened by this call, and none is posted if nothing changed.
  if (has_opened) PostUpdate(PlayerModelUpdateType::CharacterSlotUnlocked, View(character.Uid));
}

}  // namespace Vantor::TarvoShared
