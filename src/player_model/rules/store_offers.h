#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "player_model/model/player_model.h"
#include "player_model/rules/loot_rules.h"

namespace Vantor::TarvoShared {

/// Something that a store sells: an item or a bundle at an index of its list. Numeric dates are
/// milliseconds since 1970.
struct StorePurchasable {
  static constexpr int64_t NO_END = INT64_MAX;

  virtual ~StorePurchasable() = default;
  bool HasSale() const;
  bool HasTimeLimit() const { return LimitedTimeStart != 0 && LimitedTimeEnd != 0; }

  std::string StoreUid;
  std::string ItemUid;
  int32_t StoreIndex = 0;
  int32_t Price = 0;
  /// How many of the item one purchase gives.
  int32_t Quantity = 0;
  /// Possible purchases until the offer is restocked; 0 or less for any number.
  int32_t Stock = 0;
  OptionalText DescriptionUid;
  std::string Currency;
  int32_t SalePrice = 0;
  /// Dates in the content's format; missing or "0" if there is no sale.
  OptionalText SaleStart;
  OptionalText SaleEnd;
  int64_t LimitedTimeStart = 0;
  int64_t LimitedTimeEnd = 0;
  /// How much a purchase raises `PlayerModel::SpendMod`, for stronger opponents.
  int32_t PvpSpendMod = 0;
};

struct StoreItem : StorePurchasable {
  bool CanRestock() const { return RestockPrice >= 0; }
  bool IsBonusChestIncluded() const { return BonusItemUid.has_value(); }

  OptionalText AssetName;
  OptionalText BonusItemUid;
  int32_t BonusQuantity = 0;
  OptionalText Flag;
  int32_t RestockPrice = 0;
  /// The number of purchases in a pack, which has a price of its own.
  int32_t PackQuantity = 0;
  int32_t PackPrice = 0;
  OptionalText ItemType;
  OptionalText UiCardTag;
  OptionalText UiVfxName;
};

/// Several items for one price. Bundles have no sales.
struct StoreBundle : StorePurchasable {
  OptionalText LargeAsset;
  OptionalText SmallAsset;
  LootItems Items;
  int64_t EligibilityEnd = 0;
  int64_t LimitedTriggerPeriodEnd = 0;
  int32_t DiscountPercentage = 0;
  int32_t NumAvailable = 0;
  /// How long the bundle is offered to each player, in seconds; 0 for no limit.
  int32_t LimitedDuration = 0;
  bool IsStarterPack = false;
};

/// When a store offers a bundle: to all players, or to each for a limited time of his own.
struct BundleTimes {
  std::string_view Uid;
  // The period of the offer. A player's own time begins in this period, but may end later.
  int64_t Start = 0;
  int64_t End = 0;
  /// How long a player's own time lasts; 0 if the bundle has none.
  int32_t OwnSeconds = 0;
};

// Functions that return offers throw a `FatalException` for inconsistent lists, and for an offer
// that the store lacks. A bundle whose own dates don't allow a sale now is null.

/// With an `index`, the item offered there, even if it isn't `item`. With -1, the first offer of
/// exactly `quantity` of `item`.
StoreItem LookupStoreItem(const PlayerModel& player, std::string_view store, std::string_view item,
                          int32_t quantity, int32_t index);
std::vector<std::shared_ptr<StoreItem>> LookupAllStoreItems(const PlayerModel& player,
                                                            std::string_view store);
/// Whether a current offer with an index from `first` to `last` is a loot list. Each player is
/// offered a random item of the list until the store is refreshed.
bool HasDrawnOffer(std::string_view store, int32_t first, int32_t last);
/// Without a `store`, the bundle has no price.
std::shared_ptr<StoreBundle> LookupStoreBundle(const PlayerModel& player, std::string_view bundle,
                                               std::string_view store = {}, int32_t index = -1);
std::vector<std::shared_ptr<StoreBundle>> LookupAvailableStoreBundles(const PlayerModel& player,
                                                                      std::string_view store);
/// Times of the bundles whose own dates allow a sale now. Starter packs are left out.
std::vector<BundleTimes> LookupBundleTimes(std::string_view store);
/// The items and bundles that the store sells now, in its order.
std::vector<std::shared_ptr<StorePurchasable>> LookupAllPurchasable(const PlayerModel& player,
                                                                    std::string_view store);

/// In hard currency; negative if the offer can't be restocked.
int32_t CalculateScaledRestockPrice(const PlayerModel& player, const StoreItem& item);
/// Milliseconds until the sale (`for_sale`) or the offer ends; -1 unless it has times (`HasSale`,
/// `HasTimeLimit`) and is running.
int64_t GetStorePurchasableTimeRemaining(const StorePurchasable& purchasable, bool for_sale);

}  // namespace Vantor::TarvoShared
