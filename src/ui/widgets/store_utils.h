#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "game/payloads/menu_payloads.h"
#include "player_model/rules/store_offers.h"

namespace Vantor {

/// Read from the name of an item's type in the content; any other name counts as `None`.
PELLIX_ENUM(StoreItemType, Gold, Gem, Upgrade, Chest, Consumable, Currency, Shard, None);

/// Texts about the shop's offers, and their remaining stock.
namespace StoreUtils {

using TarvoShared::StoreItem;
using TarvoShared::StorePurchasable;

/// The text on the offer's ribbon; empty without one.
std::string GetItemFeaturedText(const StoreItem& item);
std::string GetItemDescription(const StoreItem& item);
std::string GetItemName(const StorePurchasable& offer);
StoreItemType GetItemType(const StoreItem& item);
bool IsItemIdABundle(std::string_view item_uid);
/// Whether `a` and `b` sell the same goods at the same position of their store.
bool IsSameOffer(const StorePurchasable& a, const StorePurchasable& b);
/// `check_pack`: checks for a whole pack instead of one piece. False for a null `offer`.
bool IsItemInStock(const StorePurchasable* offer, bool check_pack = false);
/// Whether the offer is sold out and cannot be restocked.
bool IsItemPermanentlySoldOut(const StorePurchasable& offer);
/// The shop tab that should have a badge; may be `None`.
ShopTabType GetBadgedShopTab();

}  // namespace StoreUtils

/// The free crate of the day.
struct DailyReward {
  std::string Uid;
  std::string ItemUid;
  int32_t Amount = 0;
};

/// An offer on the front page.
struct Promotion {
  /// The promoted offer; nothing for an item that the shop does not have at the moment.
  using Subject = std::variant<std::monostate, DailyReward, std::shared_ptr<TarvoShared::StoreItem>,
                               std::shared_ptr<TarvoShared::StoreBundle>>;

  bool IsDailyCrate() const { return std::holds_alternative<DailyReward>(Cookie); }
  /// Null for the daily crate, and for an item that the shop does not have.
  std::shared_ptr<const TarvoShared::StorePurchasable> GetOffer() const;
  /// Whether `other` looks the same on the front page, apart from the time left.
  bool LooksLike(const Promotion& other) const;

  /// The title's string id.
  std::string DisplayText;
  std::string AssetName;
  Subject Cookie = {};
  bool IsCurrentlyAvailable = true;
  /// When the next daily crate comes, in milliseconds since 1970; 0 for other promotions.
  int64_t NextAvailableTime = 0;
};

namespace PromotionUtils {

Promotion GetDailyCratePromotion();
/// The daily crate, and the most important promotions of the shop.
std::vector<Promotion> GetFrontPagePromotions();

}  // namespace PromotionUtils
}  // namespace Vantor
