#pragma once

#include <cstdint>
#include <string_view>

#include "player_model/model/player_model.h"

namespace Vantor::TarvoShared {

// What the player bought in a store, which limits what is left there until it fills up again.

/// An offer as the counts know it: -1 as its place stands for every one.
struct OfferKey {
  std::string_view ItemUid;
  int32_t Quantity = 0;
  int32_t Index = -1;
};

/// Null before the player's first visit.
const StoreActivity* FindStoreActivity(const PlayerModel& player, std::string_view store);
StoreActivity& GetOrAddStoreActivity(PlayerModel& player, std::string_view store);

/// Whether so many more may be bought. A `stock` of 0 or less has no end.
bool IsItemInStock(const PlayerModel& player, std::string_view store, const OfferKey& offer,
                   int32_t stock, int32_t count);
void CountPurchase(StoreActivity& activity, const OfferKey& offer, int32_t count);
/// All can be bought again. Returns how often that was done since the store filled up; throws if
/// nothing was bought.
int32_t Restock(StoreActivity& activity, const OfferKey& offer);
/// It rises with every restock.
int32_t GetTrueRestockCost(const StoreActivity& activity, const OfferKey& offer,
                           int32_t first_cost);

/// Fills the store up if its time has come, and marks it as seen or not. The first visit sets the
/// time from which the periods count.
void AutoRefresh(PlayerModel& player, std::string_view store, bool is_seen);

}  // namespace Vantor::TarvoShared
