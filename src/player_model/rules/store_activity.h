#pragma once

#include <cstdint>
#include <string_view>

#include "player_model/model/player_model.h"

namespace Vantor::TarvoShared {

// The player's purchases in a store, which reduce its stock.

/// Identifies an offer in the counts of purchases. Counts at the index -1 apply to every index.
struct OfferKey {
  std::string_view ItemUid;
  int32_t Quantity = 0;
  int32_t Index = -1;
};

/// Null if the player has no record of the store yet.
const StoreActivity* GetActivityForStoreIfExists(const PlayerModel& player, std::string_view store);
StoreActivity& GetActivityForStore(PlayerModel& player, std::string_view store);

/// Purchases since the last refresh or restock; all purchases if they are limited in total.
int32_t GetPurchaseCount(const StoreActivity& activity, const OfferKey& offer);
/// Whether `count` more can be bought. The stock is unlimited if `stock` is 0 or less, or if there
/// is no `activity` yet.
bool IsItemInStock(const StoreActivity* activity, const OfferKey& offer, int32_t stock,
                   int32_t count);
void CountPurchase(StoreActivity& activity, const OfferKey& offer, int32_t count);
/// Throws if the offer was never bought.
void ValidateRestock(const StoreActivity& activity, const OfferKey& offer);
/// Makes the whole stock available again. Returns the number of restocks since the store was
/// refreshed.
int32_t Restock(StoreActivity& activity, const OfferKey& offer);
/// The price of the next restock, which rises each time, up to a maximum.
int32_t GetTrueRestockCost(const StoreActivity& activity, const OfferKey& offer,
                           int32_t first_cost);
/// The price after `restocks` restocks, each of which costs `factor` percent of the previous one.
int32_t GetRestockCost(int32_t first_cost, int32_t restocks, int32_t factor, int32_t max);

/// The next refresh of each store will only restart its interval, without restocking.
void ForceResetOfRefreshTimes(PlayerModel& player);
/// Restocks the store, except for bundles with a total limit of purchases.
void ResetStatistics(StoreActivity& activity);

}  // namespace Vantor::TarvoShared
