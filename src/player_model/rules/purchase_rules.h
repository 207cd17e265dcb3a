#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "player_model/model/player_model.h"
#include "player_model/rules/store_offers.h"

namespace Vantor::TarvoShared {

/// The current price of an offer, even if it is sold out and can't be restocked.
struct OfferPrice {
  std::string Currency;
  int32_t Amount = 0;
  /// The stock is too small. The price is for restocking the offer, and includes this purchase.
  bool IsRestock = false;
};
/// The price that a purchase takes now, and that screens show. Only items have packs.
OfferPrice GetOfferPrice(const PlayerModel& player, const StorePurchasable& offer, bool is_pack);

struct PurchaseResult {
  /// One entry for each item.
  LootItems Rewards;
  /// The bought item or bundle; the other one is null.
  std::shared_ptr<struct StoreItem> StoreItem;
  std::shared_ptr<struct StoreBundle> StoreBundle;
  /// Only set for a bundle.
  int32_t PurchasePrice = 0;
  // Only set if the stock was too small, so that the player has paid for restocking the offer.
  int32_t RestockCount = 0;
  int32_t RestockPrice = 0;
};

// A purchase first refreshes the stores that are due, unless it fails. `index` is the offer's index
// in the store; -1 for the first offer that matches.

PurchaseResult PurchaseItem(PlayerModel& player, std::string_view store, std::string_view item,
                            int32_t quantity, int32_t index, bool is_pack);
/// Returns the bundle, or throws what `PurchaseBundle` would. Callers of both functions must check
/// the bundle's stock, `LimitedTimeStart` and `LimitedTimeEnd`.
std::shared_ptr<struct StoreBundle> GetStoreBundleIfEligibleForPurchase(const PlayerModel& player,
                                                                        std::string_view store,
                                                                        std::string_view bundle,
                                                                        int32_t index);
PurchaseResult PurchaseBundle(PlayerModel& player, std::string_view store, std::string_view bundle,
                              int32_t index);

/// Opens the free daily crate, and returns its loot; empty if none is due. Operations count the
/// crate at the next flush of events; until then, the event keeps the account alive.
LootItems TryClaimDailyCrate(const std::shared_ptr<PlayerModel>& player);

}  // namespace Vantor::TarvoShared
