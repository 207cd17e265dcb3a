/*
 * Turns the name of a reward into concrete items. A name can be a loot list, of which one entry is
 * drawn, a container, which gives all its entries, a crate, which leads to another reward, or a
 * plain item. One resolver follows these recursively with a single random generator, seeded from
 * player and time so that a draw can be repeated. Lists can have seasonal variants, chosen by the
 * loot list group that is active now. A separate walk collects the items a crate could give,
 * without drawing.
 */
#include "player_model/rules/loot_rules.h"

#include <algorithm>
#include <limits>
#include <map>

#include "content/content_database.h"
#include "content/schema/economy_sheets.h"
#include "platform/text/format.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/shared_context.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/content_rows.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/dated_answer.h"
#include "shared_support/hashes.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

using Pellix::ContentDatabase;
using Pellix::Row;
using Portway::SharedUtils::AddWrapped;

[[noreturn]] static void ThrowInconsistent(std::string_view problem, std::string_view uid = {}) {
  throw FatalException(GameStatus::MetaInconsistent, std::string(problem) + std::string(uid));
}

namespace {

/// Lists, containers or crates that are nested deeper than this count as a cycle.
constexpr int kMaxDepth = 12;
/// Rewards with more names than this, at all depths together, are refused: within `kMaxDepth`, a
/// few rows that list each other many times could still take years.
constexpr int kMaxNames = 10'000;

/// Resolves nested rewards into items.
class LootResolver {
 public:
  explicit LootResolver(SharedRandom& random) : random_(random) {}

  // Tries the kinds in a fixed order: a uid that names both a loot list and an item is treated as
  // the list. `depth` grows with lists and containers, and `crates` with crates that directly
  // contain each other.
  LootItems Resolve(std::string_view uid, int32_t quantity, int depth, int crates = 0) {
    // Counts across the whole recursion, not per branch, and so bounds the total work.
    if (++names_ > kMaxNames) ThrowInconsistent("Too many nested rewards at ", uid);
    const std::string list = RewardUtils::GetActiveLootList(uid);
    if (!list.empty()) return ResolveLootListItems(list, quantity, depth);
    if (GetContent().HasUid(SheetId::ItemContainers, uid)) {
      return ResolveContainerItems(uid, quantity, depth);
    }
    if (!GetContent().HasUid(SheetId::InventoryItems, uid)) {
      throw FatalException(GameStatus::MetaNotFound, "Reward not found " + std::string(uid));
    }
    if (RewardUtils::IsChestItem(uid)) return Open(uid, depth, crates);
    return ApplyMultiplier({{.Uid = std::string(uid), .Quantity = 1}}, quantity);
  }

  /// `crates`: the number of crates directly around this one, which don't add to `depth`.
  LootItems Open(std::string_view crate, int depth, int crates) {
    // Going through a list or container resets `crates` to 0 but raises `depth`, so a cycle that
    // mixes crates with lists still ends at the depth limit.
    if (crates > kMaxDepth) ThrowInconsistent("Recursive item container detected ", crate);
    const auto content = GetContent().GetString(crate, InventoryItemsColumnId::ItemRefUid);
    // A crate without content gives no loot here; `ResolveCrateLoot` turns that into an error for
    // the outermost crate.
    return content ? Resolve(*content, 1, depth, crates + 1) : LootItems();
  }

 private:
  LootItems ResolveLootListItems(std::string_view list, int32_t multiplier, int depth) {
    if (depth > kMaxDepth) ThrowInconsistent("Recursive loot list detected ", list);
    const Row& row = GetContent().GetRow(SheetId::LootLists, list);
    const auto weights = row.GetIntArray(LootListsColumnId::Weight);
    const auto items = row.GetStringArray(LootListsColumnId::Item);
    const auto quantities = row.GetIntArray(LootListsColumnId::Quantity);
    if (weights.empty()) ThrowInconsistent("No weights provided in ", list);
    // The three columns are parallel arrays: the index drawn from the weights also selects the
    // item and its quantity.
    if (items.size() != weights.size() || quantities.size() != weights.size()) {
      ThrowInconsistent("Item or Quantity list is inconsistent with Weights in ", list);
    }
    const int32_t index = Choose(list, items, {weights.begin(), weights.end()});
    // Draws once and multiplies the result. A quantity of 3 for a list whose chosen entry gives 5
    // of an item yields 15 of that item, not three separate draws.
    return ApplyMultiplier(Resolve(items[index], quantities[index], depth + 1), multiplier);
  }

  int32_t Choose(std::string_view list, std::span<const std::string_view> items,
                 std::vector<int32_t> weights) {
    for (size_t i = 0; i < items.size(); i++) {
      const bool is_item = GetContent().HasUid(SheetId::InventoryItems, items[i]);
      // Items that aren't released yet can't be drawn, and their share goes to the other entries.
      // The entry stays in place with weight 0, because removing it would shift the index. Nested
      // lists and containers keep their weight.
      if (is_item && !RewardUtils::IsInventoryItemReleased(items[i])) weights[i] = 0;
    }
    try {
      return RandomUtils::ChooseIndexFromWeightedList(weights, random_);
    } catch (const FatalException&) {
      // Reports the failure again with the name of the list, which the random helper isn't given.
      ThrowInconsistent("Could not get random index for ", list);
    }
  }

  LootItems ResolveContainerItems(std::string_view container, int32_t multiplier, int depth) {
    if (depth > kMaxDepth) ThrowInconsistent("Recursive item container detected ", container);
    const Row& row = GetContent().GetRow(SheetId::ItemContainers, container);
    const auto items = row.GetStringArray(ItemContainersColumnId::Items);
    const auto quantities = row.GetIntArray(ItemContainersColumnId::ItemQuantity);
    // A container without items is allowed and gives nothing, whatever its quantities say.
    if (!items.empty() && quantities.size() != items.size()) {
      ThrowInconsistent("ItemContainer has inconsistent quantity list.");
    }
    LootItems loot;
    for (size_t i = 0; i < items.size(); i++) {
      // Entries are resolved in the order of the content. Each draw advances the shared generator,
      // so reordering them would change the loot for the same seed.
      const LootItems entry = Resolve(items[i], quantities[i], depth + 1);
      loot.insert(loot.end(), entry.begin(), entry.end());
    }
    return ApplyMultiplier(std::move(loot), multiplier);
  }

  /// Throws for a negative quantity, since a reward must not take anything away.
  static LootItems ApplyMultiplier(LootItems loot, int32_t multiplier) {
    for (Loot& item : loot) {
      // The product of two 32-bit numbers fits into 64 bits, so the check sees the true value.
      // 100,000 * 30,000 = 3,000,000,000 is above 2,147,483,647 and throws instead of wrapping.
      const int64_t quantity = int64_t{item.Quantity} * multiplier;
      if (quantity < 0 || quantity > std::numeric_limits<int32_t>::max()) {
        ThrowInconsistent("Invalid reward quantity for ", View(item.Uid));
      }
      item.Quantity = static_cast<int32_t>(quantity);
    }
    return loot;
  }

  // Belongs to the caller, must outlive the resolver, and is left advanced by the draws made.
  SharedRandom& random_;
  int names_ = 0;
};

}  // namespace

namespace RewardUtils {

SharedRandom GetLootRandom(std::string_view player_id, int64_t time) {
  return GetStoreItemRandom(player_id, time, 0);
}

SharedRandom GetLootRandom() {
  SharedContext& context = ContextLocator::GetContext();
  // Keeps the time that goes into the seed. With it and the player's id, the other overload gives
  // the same generator again.
  context.LootTime = context.GetTime();
  return GetLootRandom(context.PlayerId, context.LootTime);
}

SharedRandom GetStoreItemRandom(std::string_view player_id, int64_t time, int32_t index) {
  // Only the low 32 bits of the time count, and the sums wrap instead of overflowing. The same
  // player, time and index give the same seed; the next index gives the seed plus 1.
  return SharedRandom(AddWrapped(AddWrapped(static_cast<int32_t>(time), index),
                                 Portway::SharedUtils::StringHash(player_id)));
}

LootItems ResolveLootItems(std::string_view uid, int32_t quantity, SharedRandom& random) {
  return LootResolver(random).Resolve(uid, quantity, 0);
}

LootItems ResolveCrateLoot(std::string_view uid, SharedRandom& random) {
  LootItems loot = LootResolver(random).Open(uid, 0, 0);
  // Applies to an empty result only; items with a quantity of 0 pass.
  if (loot.empty()) ThrowInconsistent("Chest loot is empty ", uid);
  return loot;
}

// Keeps the order in which items first appear: 2 of A, 1 of B and 3 of A become 5 of A and 1 of B.
// Sums stop at the integer limit instead of throwing.
LootItems AggregateDuplicateLoot(const LootItems& loot) {
  LootItems sums;
  for (const Loot& item : loot) {
    const auto sum = std::find_if(sums.begin(), sums.end(),
                                  [&](const Loot& other) { return other.Uid == item.Uid; });
    if (sum == sums.end()) {
      sums.push_back(item);
    } else {
      sum->Quantity = Portway::SharedUtils::AddSaturated(sum->Quantity, item.Quantity);
    }
  }
  return sums;
}

LootItems ConvertRewardsToLoot(const TextMap<int32_t>& rewards) {
  LootItems loot;
  for (const auto& [uid, quantity] : rewards) loot.push_back({.Uid = uid, .Quantity = quantity});
  return loot;
}

bool IsChestItem(std::string_view uid) {
  return GetContent().GetString(uid, InventoryItemsColumnId::Type) ==
         ConstantUtils::Get(GameConstants::ITEM_TYPE_CHEST);
}

bool IsInventoryItemReleased(std::string_view uid) {
  // An item without a release time counts as released, since `IsTimePast` is true for an empty
  // text.
  return !uid.empty() && DateTimeUtils::IsTimePast(
                             GetContent().GetString(uid, InventoryItemsColumnId::ReleaseTime, ""));
}

// Looks for a group that started before now and hasn't ended. A start at exactly this moment
// doesn't count yet, while an end at this moment still does.
static std::string_view FindLootListGroupUid() {
  const int64_t now = GetNow();
  std::string_view found;
  int64_t found_start = now;
  for (const Row& row : GetContent().GetRows(SheetId::LootListGroups)) {
    const std::string_view start_date = row.GetString(LootListGroupsColumnId::StartTime, "");
    const std::string_view end_date = row.GetString(LootListGroupsColumnId::EndTime, "");
    // A group needs both dates to take part.
    if (start_date.empty() || end_date.empty()) continue;
    const int64_t start = DateTimeUtils::ParseTime(start_date);
    // The group that began first wins, or the last of several that began together.
    const bool comes_first = found.empty() ? start < now : start <= found_start;
    // `found_start` only moves when a group is accepted. If groups that started on days 5 and 3
    // are both running, the second replaces the first; a later row that started on day 4 is then
    // skipped.
    if (!comes_first || now > DateTimeUtils::ParseTime(end_date)) continue;
    found = row.GetUid();
    found_start = start;
  }
  return found;
}

/// The group of the current season; empty if there is none.
static std::string_view GetCurrentLootListGroupUid() {
  // Both columns that `FindLootListGroupUid` compares with the time must be listed here, or the
  // cached group would outlive a change of season.
  static thread_local DatedAnswer<std::string_view> group(
      {LootListGroupsColumnId::StartTime, LootListGroupsColumnId::EndTime});
  return group.Get(GetNow(), FindLootListGroupUid);
}

std::string GetActiveLootList(std::string_view uid) {
  // A variant can only replace a list that exists under its plain name. An empty result tells
  // callers that `uid` is no loot list.
  if (!GetContent().HasUid(SheetId::LootLists, uid)) return {};
  const std::string_view group = GetCurrentLootListGroupUid();
  if (!group.empty()) {
    // For the group "spring" and the list "daily", this looks for "spring-daily" and falls back to
    // "daily" if there is none.
    std::string variant = Pellix::Format("{0}-{1}", group, uid);
    if (GetContent().HasUid(SheetId::LootLists, variant)) return variant;
  }
  return std::string(uid);
}

/// `depths`: the lowest depth at which each reward was visited. Visiting it again from deeper down
/// adds nothing, and in a cycle of long lists would take years.
static void AddPossibleRewardItems(std::string_view uid, std::vector<std::string>& items, int depth,
                                   std::map<std::string_view, int>& depths) {
  // A new reward starts one above the limit, so depths 0 to 12 are visited and 13 is cut off.
  int& nearest = depths.try_emplace(uid, kMaxDepth + 1).first->second;
  // A visit from higher up has to be repeated, because the earlier one may have been cut off. A
  // list first reached at depth 12 loses its entries at 13, but they are found when it is reached
  // again at depth 2.
  if (depth >= nearest) return;
  nearest = depth;
  const ContentDatabase& content = GetContent();
  if (content.HasUid(SheetId::InventoryItems, uid)) {
    // Repeated visits and several lists can lead to the same item, which is listed once.
    const bool is_listed = std::find(items.begin(), items.end(), uid) != items.end();
    if (!is_listed && IsInventoryItemReleased(uid)) items.emplace_back(uid);
    // A crate inside the reward is listed as an item itself and isn't opened.
    return;
  }
  const std::string list = GetActiveLootList(uid);
  // Weights aren't read, so an entry with weight 0 is listed as well.
  for (const std::string_view entry :
       list.empty() ? content.GetStringArray(uid, ItemContainersColumnId::Items)
                    : content.GetStringArray(list, LootListsColumnId::Item)) {
    AddPossibleRewardItems(entry, items, depth + 1, depths);
  }
}

std::vector<std::string> GetAllPossibleChestRewardItems(std::string_view crate_uid) {
  std::vector<std::string> items;
  const auto reward = GetContent().GetString(crate_uid, InventoryItemsColumnId::ItemRefUid);
  std::map<std::string_view, int> depths;
  // A crate without content gives an empty list, not an error as in `ResolveCrateLoot`.
  if (reward) AddPossibleRewardItems(*reward, items, 0, depths);
  return items;
}

}  // namespace RewardUtils

}  // namespace Vantor::TarvoShared
