#pragma once

#include <cstdint>

#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

/// How often one offer of a store was bought. An offer is an item or bundle with a quantity, at an
/// index of the store's list.
struct StoreActivityStats {
  OptionalText Uid;
  int32_t Quantity = 0;
  /// -1 stands for every index.
  int32_t Index = -1;
  /// Since the last refresh or restock; in total for a bundle with a `PurchaseLimit`.
  int32_t Purchases = 0;
  /// Since the last refresh.
  int32_t Restocks = 0;

  JSON_RECORD(Uid, Quantity, Index, Purchases, Restocks);
};

/// The player's purchases in one store.
struct StoreActivity {
  /// 0 until the store's first refresh period begins.
  int64_t LastRefreshTime = 0;
  /// Missing until something with a limited stock is bought.
  std::optional<RecordList<StoreActivityStats>> Statistics;
  bool IsSeenSinceRefresh = false;

  JSON_RECORD(LastRefreshTime, Statistics, IsSeenSinceRefresh);
};

struct BundleActivity {
  OptionalText Uid;
  int32_t NumPurchased = 0;
  int64_t ExpirationTime = 0;

  JSON_RECORD(Uid, NumPurchased, ExpirationTime);
};

/// The time until which a bundle is offered to this player.
struct LimitedBundleActivity {
  OptionalText Uid;
  int64_t ExpirationTime = 0;

  JSON_RECORD(Uid, ExpirationTime);
};

/// The player's purchases in the shop.
struct Store {
  RecordMap<StoreActivity> PurchaseHistory;                 // By store.
  RecordMap<LimitedBundleActivity> LimitedDurationBundles;  // By bundle.
  RecordMap<BundleActivity> BundleHistory;                  // By bundle.

  JSON_RECORD(PurchaseHistory, LimitedDurationBundles, BundleHistory);
};

}  // namespace Vantor::TarvoShared
