/*
 * Keeps the counts of purchases and restocks per store, from which follow the stock that is left
 * and the price of the next restock. `FindStats` matches an offer to its entry, and the other
 * functions go through it. Only `CountPurchase` creates entries; to the functions that read, a
 * missing entry means no purchases.
 */
#include "player_model/rules/store_activity.h"

#include "content/content_database.h"
#include "content/schema/economy_sheets.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/shared_context.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/resource_rules.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

const StoreActivity* GetActivityForStoreIfExists(const PlayerModel& player,
                                                 std::string_view store) {
  const auto* found = player.Store->PurchaseHistory.Find(store);
  return found ? found->get() : nullptr;
}

// Adds an empty record on first use, so it needs a mutable player; code that only reads uses
// `GetActivityForStoreIfExists`.
StoreActivity& GetActivityForStore(PlayerModel& player, std::string_view store) {
  auto& history = player.Store->PurchaseHistory;
  if (!history.ContainsKey(store)) history.Add(store, std::make_shared<StoreActivity>());
  return *history.Get(store);
}

/// Whether each player can buy the offer only a limited number of times in total.
static bool HasPurchaseLimit(std::string_view offer) {
  return GetContent()
             .GetRow(SheetId::StoreBundles, offer)
             .GetInt(StoreBundlesColumnId::PurchaseLimit) >= 1;
}

/// Null if the offer was never bought. Indexes change when a store gets another offer. Most counts
/// are reset by the next refresh anyway, but the count of a bundle with a total limit stays, so it
/// applies to every index.
static StoreActivityStats* FindStats(const StoreActivity& activity, const OfferKey& offer) {
  for (const auto& stats : View(activity.Statistics)) {
    // An entry stored at -1 matches whatever index is asked for. The reverse does not hold: a key
    // with -1 misses an entry stored at 3, unless the bundle has a total limit.
    if (View(stats->Uid) == offer.ItemUid && stats->Quantity == offer.Quantity &&
        (stats->Index == offer.Index || stats->Index == -1 || HasPurchaseLimit(offer.ItemUid))) {
      return stats.get();
    }
  }
  return nullptr;
}

int32_t GetPurchaseCount(const StoreActivity& activity, const OfferKey& offer) {
  const StoreActivityStats* stats = FindStats(activity, offer);
  return stats ? stats->Purchases : 0;
}

bool IsItemInStock(const StoreActivity* activity, const OfferKey& offer, int32_t stock,
                   int32_t count) {
  // With a stock of 5 and a `count` of 2, up to 3 earlier purchases are allowed. The subtraction
  // is done in 64 bits so that it cannot overflow.
  return stock <= 0 || !activity || int64_t{stock} - count >= GetPurchaseCount(*activity, offer);
}

void CountPurchase(StoreActivity& activity, const OfferKey& offer, int32_t count) {
  if (!activity.Statistics) activity.Statistics.emplace();
  StoreActivityStats* stats = FindStats(activity, offer);
  if (!stats) {
    activity.Statistics->push_back(std::make_shared<StoreActivityStats>(
        StoreActivityStats{std::string(offer.ItemUid), offer.Quantity, offer.Index}));
    stats = activity.Statistics->back().get();
  }
  // A count that wrapped to a negative number would put the offer back in stock.
  stats->Purchases = Portway::SharedUtils::AddSaturated(stats->Purchases, count);
}

void ValidateRestock(const StoreActivity& activity, const OfferKey& offer) {
  // An entry is enough, even if its purchases are 0 after an earlier restock.
  if (FindStats(activity, offer)) return;
  throw FatalException(GameStatus::CannotRestock, "Tried to restock when there were no purchases.");
}

int32_t Restock(StoreActivity& activity, const OfferKey& offer) {
  ValidateRestock(activity, offer);
  StoreActivityStats& stats = *FindStats(activity, offer);
  stats.Purchases = 0;
  stats.Restocks = Portway::SharedUtils::AddSaturated(stats.Restocks, 1);
  return stats.Restocks;
}

int32_t GetTrueRestockCost(const StoreActivity& activity, const OfferKey& offer,
                           int32_t first_cost) {
  const StoreActivityStats* stats = FindStats(activity, offer);
  if (!stats) return first_cost;
  const int32_t factor = ConstantUtils::GetPrice(GameConstants::STORE_RESTOCK_SCALING_FACTOR);
  const int32_t max = ConstantUtils::GetPrice(GameConstants::STORE_RESTOCK_MAXIMUM_COST);
  ValidateAmount(factor);
  return GetRestockCost(first_cost, stats->Restocks, factor, max);
}

// With a first cost of 100, a factor of 150 and a maximum of 1000, restocks 0 to 3 give 100, 150,
// 225 and 337, since each step rounds down. From the sixth on, the price is 1000. The maximum
// limits only the raised prices, not `first_cost` itself.
int32_t GetRestockCost(int32_t first_cost, int32_t restocks, int32_t factor, int32_t max) {
  int64_t cost = first_cost;
  for (int32_t i = 0; i < restocks; i++) {
    const int64_t next = cost * factor / 100;
    if (next > max) return max;
    // The price no longer moves, as with a factor of 100, or a cost of 1 at 150, so further rounds
    // would change nothing.
    if (next == cost) break;
    cost = next;
  }
  return Portway::SharedUtils::Saturate(cost);
}

// `LastRefreshTime` also seeds the draw of random offers, so these may change at once.
void ForceResetOfRefreshTimes(PlayerModel& player) {
  for (const auto& [uid, activity] : player.Store->PurchaseHistory) activity->LastRefreshTime = 0;
}

void ResetStatistics(StoreActivity& activity) {
  for (const auto& stats : View(activity.Statistics)) {
    // The entry keeps its restocks too, so the restock price of such a bundle does not fall back.
    if (HasPurchaseLimit(View(stats->Uid))) continue;
    stats->Purchases = 0;
    stats->Restocks = 0;
  }
}

}  // namespace Vantor::TarvoShared
