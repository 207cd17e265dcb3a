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

// What rewards are made of. Nothing here changes an account: a rule finds out all that it will
// grant before it grants anything.

/// For all draws of one rule. Their order is part of the contract with the backend.
SharedRandom GetLootRandom(std::string_view player_id, int64_t time);
/// That of the context's player and time.
SharedRandom GetLootRandom();
/// The same for one place in the list of a store.
SharedRandom GetStoreItemRandom(std::string_view player_id, int64_t time, int32_t index);

/// The items behind a reward, which may be an item, a crate (of which one is opened, whatever
/// `quantity` says), a container with all its entries, or a loot list, from which one entry is
/// drawn. Throws a `FatalException` for rewards that content lacks or describes badly, and an
/// `ArgumentException` for a loot list of which nothing may be had yet.
LootItems ResolveLootItems(std::string_view uid, int32_t quantity, SharedRandom& random);
/// What is in a crate. An empty one is a `FatalException`.
LootItems ResolveCrateLoot(std::string_view uid, SharedRandom& random);

/// One entry for each item, in the order in which they come first.
LootItems AggregateDuplicateLoot(const LootItems& loot);
/// One entry for each key, in their order.
LootItems ConvertRewardsToLoot(const TextMap<int32_t>& rewards);

bool IsChestItem(std::string_view uid);
bool IsInventoryItemReleased(std::string_view uid);
/// The loot list to draw from now, which may be that of a season; empty if `uid` is none.
std::string GetActiveLootList(std::string_view uid);
/// Whatever can come out of a crate now.
std::vector<std::string> GetAllPossibleChestRewardItems(std::string_view crate_uid);

}  // namespace RewardUtils

}  // namespace Vantor::TarvoShared
