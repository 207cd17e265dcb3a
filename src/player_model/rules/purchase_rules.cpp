/*
 * Sells items and bundles from stores, and opens the free daily crate. A purchase has two phases.
 * The first finds the offer, settles its price, draws the loot and validates all of it without
 * changing the account, on a refreshed copy if a store refresh is due. The second refreshes the
 * account itself, takes the payment, hands out the loot and counts the purchase. Checks that can
 * throw belong in the first phase, since an exception in the second would leave a purchase half
 * done.
 */
#include "player_model/rules/purchase_rules.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/schema/economy_sheets.h"
#include "platform/math/numbers.h"
#include "platform/text/format.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/shared_context.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/reward_times.h"
#include "player_model/rules/store_activity.h"
#include "player_model/rules/store_refresh.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

using Pellix::Format;
using Portway::SharedUtils::AddSaturated;

/// The most items or crates in a pack or gift. A larger number is a mistake in the content, and
/// would use up all memory.
static constexpr int32_t kMaxCount = 10'000;

namespace {

/// The purchase of an item, which is checked before it changes the account.
struct Deal {
  std::shared_ptr<StoreItem> Item;
  // Holds the index of the offer that was found, not the requested one, which may be -1. Stock and
  // restocks are counted under this key.
  OfferKey Offer;
  // The units bought: the pack's quantity, or 1. Each unit gives the item's own `Quantity`.
  int32_t Count = 0;
  OfferPrice Price;
  // Drawn while checking, so the loot that was validated is the loot that the player gets.
  LootItems Rewards;
  /// Whether the search for the item came across an offer of a random item. The backend then
  /// creates a record of the store, which is part of the checksum even if it counts nothing.
  bool HasDrawn = false;
};

}  // namespace

/// Returns the result of `check` for the account with refreshed stores. If it throws, no store is
/// refreshed: the backend only gets successful purchases, and counts a store's periods from its
/// first refresh. The copy takes 10 µs, and is only made if a refresh is due.
static auto CheckAndRefreshStores(PlayerModel& player, auto&& check) {
  if (!IsAnyStoreRefreshDue(player)) return check(player);
  // The check has to see the stores as they are after the refresh, or it could accept an offer
  // that the refresh replaces.
  PlayerModel refreshed = player.Clone();
  AutoRefreshAllStoresAsNeeded(refreshed);
  // An exception leaves the function here, before the real account is touched.
  auto checked = check(refreshed);
  // Repeats the refresh on the real account. The result of the check is used for it unchanged, so
  // both refreshes must come out alike.
  AutoRefreshAllStoresAsNeeded(player);
  return checked;
}

// Accepts 0 to 10,000, both included. Must run before a count is used to build loot, as a negative
// count would turn into a huge container size.
static void ValidateCount(int32_t count) {
  if (count >= 0 && count <= kMaxCount) return;
  throw FatalException(GameStatus::MetaInconsistent, Format("Invalid count: {0}", count));
}

// Throws in every case, so callers can rely on not continuing. The text quotes the item's own
// currency and its list price, even if a sale or restock price was due.
[[noreturn]] static void RefuseItem(const PlayerModel& player, const StoreItem& item,
                                    const OfferKey& offer, bool is_pack, GameStatus status,
                                    std::string_view problem) {
  throw ModelException(
      status,
      Format("Error trying to purchaseItem {0} (x{1}) from {2} error='{3}' "
             "isPack={4} currency={5} price={6} inventory={7}",
             offer.ItemUid, offer.Quantity, item.StoreUid, problem,
             Pellix::Numbers::ToText(is_pack), item.Currency, is_pack ? item.PackPrice : item.Price,
             player.Inventory->GetQuantity(item.Currency)));
}

// The cases are tried in order: restock, pack, sale, list price. A pack therefore keeps its own
// price during a sale. An offer that is sold out and can't be restocked falls through to its
// normal price.
static OfferPrice GetItemPrice(const PlayerModel& player, const StoreItem& item, bool is_pack,
                               bool is_in_stock) {
  if (!is_in_stock && item.CanRestock()) {
    return {.Currency = std::string(ConstantUtils::Get(GameConstants::HARD_CURRENCY)),
            .Amount = CalculateScaledRestockPrice(player, item),
            .IsRestock = true};
  }
  // A remaining time of 0 still counts as on sale.
  const bool is_on_sale = GetStorePurchasableTimeRemaining(item, /*for_sale=*/true) >= 0;
  return {.Currency = item.Currency,
          .Amount = is_pack      ? item.PackPrice
                    : is_on_sale ? item.SalePrice
                                 : item.Price};
}

OfferPrice GetOfferPrice(const PlayerModel& player, const StorePurchasable& offer, bool is_pack) {
  // Null for offers other than items, such as bundles, which have one fixed price.
  const auto* item = dynamic_cast<const StoreItem*>(&offer);
  if (!item) return {.Currency = offer.Currency, .Amount = offer.Price};
  // A pack needs its whole quantity in stock. With 3 left, a single unit is sold at the normal
  // price, while a pack of 5 takes the restock price if the item can be restocked.
  const bool is_in_stock = IsItemInStock(GetActivityForStoreIfExists(player, item->StoreUid),
                                         {item->ItemUid, item->Quantity, item->StoreIndex},
                                         item->Stock, is_pack ? item->PackQuantity : 1);
  return GetItemPrice(player, *item, is_pack, is_in_stock);
}

/// Returns the price of the deal. Throws unless the player can buy it now.
static OfferPrice GetPriceIfPayable(const PlayerModel& player, const Deal& deal, bool is_pack) {
  const StoreItem& item = *deal.Item;
  // The order of the checks below decides which problem is reported when several apply.
  const auto require = [&](bool is_met, GameStatus status, std::string_view problem) {
    if (!is_met) RefuseItem(player, item, deal.Offer, is_pack, status, problem);
  };
  const StoreActivity new_activity;
  const StoreActivity* activity = GetActivityForStoreIfExists(player, item.StoreUid);
  // The purchase will create this store's record, so the check uses an empty record in place of a
  // missing one.
  if (!activity && deal.HasDrawn) activity = &new_activity;

  const bool is_in_stock = IsItemInStock(activity, deal.Offer, item.Stock, deal.Count);
  require(is_in_stock || item.CanRestock(), GameStatus::NotEnoughStock,
          "not in stock and cannot restock");
  OfferPrice price = GetItemPrice(player, item, is_pack, is_in_stock);
  // Has to come before the comparison with the balance, which a negative price would pass.
  ValidateAmount(price.Amount);
  require(HasEnoughResources(player, price.Currency, price.Amount), GameStatus::NotEnoughResources,
          price.IsRestock ? "not in stock and can restock but not enough hard currency"
                          : "in stock but not enough resources");
  // Items without a time limit skip this check. For the others, the last moment, with 0 left,
  // still counts.
  require(!item.HasTimeLimit() || GetStorePurchasableTimeRemaining(item, /*for_sale=*/false) >= 0,
          GameStatus::NotWithinDuration, "time ran out");
  // Checked here because the purchase calls `Restock` when it has already begun to change the
  // account.
  if (price.IsRestock) ValidateRestock(activity ? *activity : new_activity, deal.Offer);
  return price;
}

/// Uses one random generator, since new ones would repeat the loot of the first crate.
static LootItems OpenCrates(std::string_view crate, int32_t count) {
  SharedRandom random = RewardUtils::GetLootRandom();
  LootItems rewards;
  // A count of 0 gives no loot. The loot of several crates is simply appended, so the same item
  // can occur more than once.
  for (int32_t i = 0; i < count; i++) {
    const LootItems loot = RewardUtils::ResolveCrateLoot(crate, random);
    rewards.insert(rewards.end(), loot.begin(), loot.end());
  }
  return rewards;
}

// Opening 3 crates with two tags adds 3 to the general operation and 3 under each tag.
static void TrackCrates(PlayerModel& player, std::string_view crate, int32_t count) {
  TrackOperation(player, OperationTypes::OPEN_ANY_CRATE, count);
  for (const std::string_view tag :
       GetContent().GetStringArray(crate, InventoryItemsColumnId::Tags)) {
    TrackOperation(player, OperationTypes::OPEN_CRATE_TAGGED, tag, count);
  }
}

static Deal GetStoreItemIfEligibleForPurchase(const PlayerModel& player, std::string_view store,
                                              const OfferKey& wanted, bool is_pack) {
  Deal deal;
  deal.Item = std::make_shared<StoreItem>(
      LookupStoreItem(player, store, wanted.ItemUid, wanted.Quantity, wanted.Index));
  const StoreItem& item = *deal.Item;
  // Replaces the requested index by that of the offer found, so a purchase with index -1 is still
  // counted for the right offer.
  deal.Offer = {wanted.ItemUid, wanted.Quantity, item.StoreIndex};
  deal.HasDrawn = HasDrawnOffer(store, wanted.Index, item.StoreIndex);
  deal.Count = is_pack ? item.PackQuantity : 1;
  ValidateCount(deal.Count);
  deal.Price = GetPriceIfPayable(player, deal, is_pack);
  // An item that isn't a crate becomes one entry for each unit: a pack of 3 with a quantity of 50
  // gives three entries of 50, and the result shown to the caller joins them into 150.
  deal.Rewards = RewardUtils::IsChestItem(item.ItemUid)
                     ? OpenCrates(item.ItemUid, deal.Count)
                     : LootItems(deal.Count, Loot{.Uid = item.ItemUid, .Quantity = item.Quantity});
  ValidateRewards(deal.Rewards);
  return deal;
}

PurchaseResult PurchaseItem(PlayerModel& player, std::string_view store, std::string_view item_uid,
                            int32_t quantity, int32_t index, bool is_pack) {
  const Deal deal = CheckAndRefreshStores(player, [&](const PlayerModel& buyer) {
    return GetStoreItemIfEligibleForPurchase(buyer, store, {item_uid, quantity, index}, is_pack);
  });
  const StoreItem& item = *deal.Item;
  PurchaseResult result;
  result.StoreItem = deal.Item;
  result.Rewards = RewardUtils::AggregateDuplicateLoot(deal.Rewards);

  if (deal.HasDrawn) GetActivityForStore(player, store);
  // A negative modifier counts as 0, so a purchase can't lower the sum, and the sum stops at its
  // limit instead of overflowing.
  player.SpendMod = AddSaturated(player.SpendMod, std::max(item.PvpSpendMod, 0));
  // Restocking comes before `CountPurchase` below, so that this purchase is counted against the
  // new stock.
  if (deal.Price.IsRestock) {
    result.RestockCount = Restock(GetActivityForStore(player, store), deal.Offer);
    result.RestockPrice = deal.Price.Amount;
  }
  DeductResource(player, deal.Price.Currency, deal.Price.Amount);
  if (RewardUtils::IsChestItem(item.ItemUid)) TrackCrates(player, item.ItemUid, deal.Count);
  // Hands out the separate entries, not the joined list in the result, so each of them is tracked
  // and announced on its own.
  Redeem(player, deal.Rewards);
  // Offers without a positive stock aren't limited by it, so their purchases leave no count.
  if (item.Stock > 0) CountPurchase(GetActivityForStore(player, store), deal.Offer, deal.Count);
  return result;
}

std::shared_ptr<StoreBundle> GetStoreBundleIfEligibleForPurchase(const PlayerModel& player,
                                                                 std::string_view store,
                                                                 std::string_view uid,
                                                                 int32_t index) {
  // The message is the same for each problem; the status tells them apart.
  const auto require = [&](bool is_met, GameStatus status) {
    if (is_met) return;
    throw ModelException(status, Format("Error trying to purchaseBundle {0} from {1}", uid, store));
  };
  // Outside of stores bundles have no price.
  require(!store.empty(), GameStatus::InvalidArgument);
  auto bundle = LookupStoreBundle(player, uid, store, index);
  // A bundle that the lookup doesn't find is reported as no longer on offer.
  require(bundle != nullptr, GameStatus::NotWithinDuration);
  ValidateAmount(bundle->Price);
  require(HasEnoughResources(player, bundle->Currency, bundle->Price),
          GameStatus::NotEnoughResources);
  // The last check. `PurchaseBundle` redeems these items without checking them again.
  ValidateRewards(bundle->Items);
  return bundle;
}

PurchaseResult PurchaseBundle(PlayerModel& player, std::string_view store,
                              std::string_view bundle_uid, int32_t index) {
  const auto bundle = CheckAndRefreshStores(player, [&](const PlayerModel& buyer) {
    return GetStoreBundleIfEligibleForPurchase(buyer, store, bundle_uid, index);
  });
  player.SpendMod = AddSaturated(player.SpendMod, std::max(bundle->PvpSpendMod, 0));
  DeductResource(player, bundle->Currency, bundle->Price);
  Redeem(player, bundle->Items);
  if (bundle->Stock > 0) {
    // A bundle counts as one unit with a quantity of 1, under the index that the lookup found.
    CountPurchase(GetActivityForStore(player, store), {bundle_uid, 1, bundle->StoreIndex}, 1);
  }
  PurchaseResult result;
  result.Rewards = RewardUtils::AggregateDuplicateLoot(bundle->Items);
  result.StoreBundle = bundle;
  result.PurchasePrice = bundle->Price;
  return result;
}

LootItems TryClaimDailyCrate(const std::shared_ptr<PlayerModel>& player) {
  const Pellix::Row& reward = GetContent().GetRow(SheetId::Rewards, "reward_daily_crate");
  const int32_t amount = reward.GetInt(RewardsColumnId::Amount);
  // Returns without storing a time, so an amount below 1 in the content doesn't use up the
  // player's claim.
  if (amount < 1 || !RewardUtils::IsDailyCrateEligible(player->LastDailyCrateRedeemedTimestamp,
                                                       player->TimeZoneOffset)) {
    return {};
  }
  const std::string_view crate = reward.GetString(RewardsColumnId::ItemUid, "");
  // A reward that isn't a crate counts as 0 crates: the claim then gives nothing, but its time is
  // stored all the same.
  const int32_t count = RewardUtils::IsChestItem(crate) ? amount : 0;
  ValidateCount(count);
  const LootItems rewards = OpenCrates(crate, count);
  // The last step that checks the loot; from here on the account changes.
  ValidateRewards(rewards);

  Redeem(*player, rewards);
  const auto event = std::make_shared<OperationTrackingEvent>();
  event->Player = player;
  event->OperationType = OperationTypes::OPEN_ANY_CRATE;
  event->Amount = count;
  ContextLocator::GetContext().EventManager.PostEvent(event);
  // The eligibility check above reads this time, so leaving it out would allow the crate to be
  // claimed again at once.
  player->LastDailyCrateRedeemedTimestamp = GetNow();
  return RewardUtils::AggregateDuplicateLoot(rewards);
}

}  // namespace Vantor::TarvoShared
