#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "player_model/context/shared_random.h"
#include "player_model/model/loot.h"

namespace Vantor::TarvoShared {

using LootItems = std::vector<Loot>;

namespace RewardUtils {

// Resolves rewards into items. Changes no account, since a rule determines all rewards before it
// grants any.

/// The generator for all loot of one rule. The order in which the rule uses its random numbers is
/// part of the contract with the backend.
SharedRandom GetLootRandom(std::string_view player_id, int64_t time);
/// The generator for the context's player and time. Sets the context's `LootTime` to this time.
SharedRandom GetLootRandom();
/// The generator for the offer at `index` of a store.
SharedRandom GetStoreItemRandom(std::string_view player_id, int64_t time, int32_t index);

/// The items behind a reward, which may be an item, a crate (of which one is opened, whatever
/// `quantity` says), a container with all its entries, or a loot list, from which one entry is
/// chosen at random. Throws a `FatalException` for missing or invalid rewards, and an
/// `ArgumentException` for a loot list without available entries.
LootItems ResolveLootItems(std::string_view uid, int32_t quantity, SharedRandom& random);
/// The contents of a crate. Throws a `FatalException` if it is empty.
LootItems ResolveCrateLoot(std::string_view uid, SharedRandom& random);

/// Adds up the entries of each item, in the order of their first appearance.
LootItems AggregateDuplicateLoot(const LootItems& loot);
/// One entry for each key, in the order of the map.
LootItems ConvertRewardsToLoot(const TextMap<int32_t>& rewards);

bool IsChestItem(std::string_view uid);
bool IsInventoryItemReleased(std::string_view uid);
/// The loot list that is used now, which may be a season's variant; empty if `uid` is not a loot
/// list.
std::string GetActiveLootList(std::string_view uid);
/// The released items in the crate's lists, even with a weight of 0. Lists inner crates unopened.
std::vector<std::string> GetAllPossibleChestRewardItems(std::string_view crate_uid);

}  // namespace RewardUtils

}  // namespace Vantor::TarvoShared
