/*
 * Builds the offers of a store by joining its row of parallel lists with the rows of items and
 * bundles. Position `i` in each list describes the offer at index `i`, and items and bundles share
 * the same list of offers. Lookups of items validate the lists as a whole, while those of bundles
 * check just the price and currency they need. Random contents are not saved: each lookup draws
 * them again from the same seed. The player is only read here.
 */
#include "player_model/rules/store_offers.h"

#include <algorithm>
#include <iterator>

#include "content/content_database.h"
#include "content/schema/economy_sheets.h"
#include "player_model/context/shared_context.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/store_activity.h"
#include "shared_support/dates.h"

namespace Vantor::TarvoShared {

using Bundles = StoreBundlesColumnId;
using Items = InventoryItemsColumnId;
using Pellix::Column;
using Pellix::Row;
using Stores = StoresColumnId;

static bool IsDate(const OptionalText& text) { return text && *text != "0"; }

/// Returns `fallback` if the date is missing or "0".
static int64_t GetTime(const OptionalText& date, int64_t fallback) {
  return IsDate(date) ? Portway::SharedUtils::ParseEpoch(*date) : fallback;
}

static OptionalText GetText(const Row& row, Column column) {
  const auto text = row.GetString(column);
  return text ? OptionalText(*text) : std::nullopt;
}

// Both dates must be set, because `GetStorePurchasableTimeRemaining` dereferences both once this
// holds.
bool StorePurchasable::HasSale() const { return IsDate(SaleStart) && IsDate(SaleEnd); }

namespace {

/// A store's row, whose lists have one entry for each offer.
class StoreLists {
 public:
  // `offers_` is read from `row_`, so `row_` must stay declared before it: members are initialized
  // in the order of their declaration.
  explicit StoreLists(std::string_view store)
      : row_(GetContent().GetRow(SheetId::Stores, store)),
        offers_(row_.GetStringArray(Stores::StoreContent)) {}

  /// Throws unless each list in `kListRules` has an entry for each offer, or is optional and empty.
  void Validate() const;
  /// Throws unless the offer has a price and a currency, which is all that bundles need.
  void ValidatePrice(int32_t index) const;

  int32_t GetCount() const { return static_cast<int32_t>(offers_.size()); }
  // The index is not checked here; it must be from 0 to `GetCount() - 1`.
  std::string_view GetOffer(int32_t index) const { return offers_[index]; }
  // Beyond the end of a list, the text is missing and the number is `fallback`.
  OptionalText GetText(Column column, int32_t index) const {
    // Only the upper end is checked, so a negative index must not get this far.
    const auto list = row_.GetStringArray(column);
    return index < static_cast<int32_t>(list.size()) ? OptionalText(list[index]) : std::nullopt;
  }
  int32_t GetNumber(Column column, int32_t index, int32_t fallback = 0) const {
    const auto list = row_.GetIntArray(column);
    return index < static_cast<int32_t>(list.size()) ? list[index] : fallback;
  }

  // The period in which the offer is available.
  int64_t GetStart(int32_t index) const {
    // Without a date the offer starts at 0, so it has long begun, and ends at `NO_END`.
    return GetTime(GetText(Stores::LimitedTimeStart, index), 0);
  }
  int64_t GetEnd(int32_t index) const {
    return GetTime(GetText(Stores::LimitedTimeEnd, index), StorePurchasable::NO_END);
  }
  bool IsAvailableNow(int32_t index) const;
  /// Sets the fields that items and bundles get in the same way.
  void Fill(StorePurchasable& offer, std::string_view store, int32_t index) const;

 private:
  // Both members refer to data held elsewhere, so a `StoreLists` must not outlive the store's row.
  const Row& row_;
  std::span<const std::string_view> offers_;
};

// What `Validate` demands of one list. `IsNumbers` selects the getter with which the list is read,
// `IsRequired` forbids it to be empty, and `Name` appears in the error message.
struct ListRule {
  Column List;
  bool IsNumbers;
  bool IsRequired;
  const char* Name;
};

// A list without a rule here is not checked, and reads past its end yield the fallback of
// `GetText` or `GetNumber`.
constexpr ListRule kListRules[] = {
    {Stores::StoreQuantity, true, true, "quantity"},
    {Stores::StoreDescription, false, true, "description"},
    {Stores::AssetName, false, false, "asset"},
    {Stores::StoreStock, true, false, "stock"},
    {Stores::BonusContent, false, false, "bonusUid"},
    {Stores::BonusQuantity, true, false, "bonusQty"},
    {Stores::StoreFlag, false, true, "flags"},
    {Stores::StoreCurrency, false, true, "currency"},
    {Stores::StorePrice, true, true, "price"},
    {Stores::RestockPrice, true, false, "restockPrice"},
    {Stores::SalePrice, true, false, "salePrice"},
    {Stores::SaleStart, false, false, "saleStart"},
    {Stores::SaleEnd, false, false, "saleEnd"},
    {Stores::LimitedTimeStart, false, false, "limitedTimeStarts"},
    {Stores::LimitedTimeEnd, false, false, "limitedTimeEnds"},
    {Stores::StorePackQuantity, true, false, "packQuantities"},
    {Stores::StorePackPrice, true, false, "packQuantities"},
    {Stores::UiCardTag, false, false, "uiCardTag"},
    {Stores::UiVfxName, false, false, "uiVfxName"},
};

[[noreturn]] void ThrowInconsistentList(const std::string& name) {
  throw FatalException(GameStatus::MetaInconsistent, "Store has inconsistent " + name + " list.");
}

void StoreLists::Validate() const {
  // This test must come first: with no offers, empty lists would all have the right size and pass.
  if (offers_.empty()) {
    throw FatalException(GameStatus::MetaInconsistent, "Store has empty item list.");
  }
  for (const ListRule& rule : kListRules) {
    const size_t size =
        rule.IsNumbers ? row_.GetIntArray(rule.List).size() : row_.GetStringArray(rule.List).size();
    // In a store with 4 offers, a stock list may have 4 entries or none, but not 3. An empty price
    // list throws, because it is required.
    if (size == offers_.size() || (size == 0 && !rule.IsRequired)) continue;
    ThrowInconsistentList(rule.Name);
  }
}

// Bundles can be looked up in a store whose other lists are inconsistent, so this replaces
// `Validate` for them. A price of 0 passes, since only its presence is tested.
void StoreLists::ValidatePrice(int32_t index) const {
  if (View(GetText(Stores::StoreCurrency, index)).empty()) ThrowInconsistentList("currency");
  if (index >= std::ssize(row_.GetIntArray(Stores::StorePrice))) ThrowInconsistentList("price");
}

bool StoreLists::IsAvailableNow(int32_t index) const {
  const OptionalText start = GetText(Stores::LimitedTimeStart, index);
  const OptionalText end = GetText(Stores::LimitedTimeEnd, index);
  // If either list has no entry for the offer, the other date is ignored and the offer is
  // available. An entry that is empty or "0" only leaves its own side open.
  if (!start || !end) return true;
  const int64_t now = GetNow();
  const bool has_begun = start->empty() || GetTime(start, INT64_MIN) < now;
  // The start is exclusive and the end inclusive: from 1000 to 2000, the offer is available at
  // 1001 and at 2000, but not at 1000.
  return has_begun && (end->empty() || GetTime(end, INT64_MAX) >= now);
}

// A list that is too short yields 0 here, and a stock of 0 means unlimited to `IsItemInStock`.
void StoreLists::Fill(StorePurchasable& offer, std::string_view store, int32_t index) const {
  offer.StoreUid = store;
  offer.StoreIndex = index;
  offer.Price = GetNumber(Stores::StorePrice, index);
  offer.Stock = GetNumber(Stores::StoreStock, index);
  offer.Currency = View(GetText(Stores::StoreCurrency, index));
  offer.LimitedTimeStart = GetStart(index);
  offer.LimitedTimeEnd = GetEnd(index);
  offer.PvpSpendMod = GetNumber(Stores::PvpSpendMod, index);
}

}  // namespace

static bool IsLootList(std::string_view offer) {
  return GetContent().HasUid(SheetId::LootLists, offer);
}

/// The goods of the offer at `index`. A random entry of a loot list stays the same until the store
/// is refreshed.
static Loot GetGoods(const PlayerModel& player, const StoreLists& lists, std::string_view store,
                     int32_t index) {
  const std::string_view offer = lists.GetOffer(index);
  const int32_t quantity = lists.GetNumber(Stores::StoreQuantity, index);
  if (!IsLootList(offer)) return {std::string(offer), quantity};
  const StoreActivity* activity = GetActivityForStoreIfExists(player, store);
  // The seed consists of the player, the time of the last refresh and the index. So the list, the
  // lookup of one item and the purchase agree on the goods without storing them, and two players
  // may see different ones. A store without a record uses 0 as its refresh time.
  SharedRandom random = RewardUtils::GetStoreItemRandom(
      ContextLocator::GetContext().PlayerId, activity ? activity->LastRefreshTime : 0, index);
  const LootItems drawn = RewardUtils::ResolveLootItems(offer, quantity, random);
  if (drawn.empty()) {
    throw FatalException(GameStatus::MetaInconsistent, "Store loot is empty " + std::string(offer));
  }
  // An offer sells one kind of goods, so just the first entry drawn counts. Its quantity comes
  // from the draw, not directly from the store's list.
  return drawn.front();
}

// Takes the goods as an argument because `LookupStoreItem` has already drawn them for its
// comparison.
static StoreItem BuildItem(const StoreLists& lists, std::string_view store, int32_t index,
                           const Loot& goods) {
  StoreItem item;
  lists.Fill(item, store, index);
  item.ItemUid = View(goods.Uid);
  item.Quantity = goods.Quantity;
  // Looked up by the goods, not by the store's entry, so a random offer shows the type and asset
  // of the item drawn.
  const Row& row = GetContent().GetRow(SheetId::InventoryItems, item.ItemUid);
  item.AssetName = lists.GetText(Stores::AssetName, index);
  // The store's asset name has priority; an empty text counts as missing and gives way to the
  // item's own.
  if (View(item.AssetName).empty()) item.AssetName = GetText(row, Items::AssetName);
  item.ItemType = GetText(row, Items::Type);
  item.DescriptionUid = lists.GetText(Stores::StoreDescription, index);
  item.SalePrice = lists.GetNumber(Stores::SalePrice, index);
  item.SaleStart = lists.GetText(Stores::SaleStart, index);
  item.SaleEnd = lists.GetText(Stores::SaleEnd, index);
  item.BonusItemUid = lists.GetText(Stores::BonusContent, index);
  item.BonusQuantity = lists.GetNumber(Stores::BonusQuantity, index);
  item.Flag = lists.GetText(Stores::StoreFlag, index);
  item.RestockPrice = lists.GetNumber(Stores::RestockPrice, index);
  item.PackQuantity = lists.GetNumber(Stores::StorePackQuantity, index);
  item.PackPrice = lists.GetNumber(Stores::StorePackPrice, index);
  item.UiCardTag = lists.GetText(Stores::UiCardTag, index);
  item.UiVfxName = lists.GetText(Stores::UiVfxName, index);
  return item;
}

// An offer found in neither sheet is passed over without an error, so that bundles can stand in
// the same list.
static bool SellsItemNow(const StoreLists& lists, int32_t index) {
  const std::string_view offer = lists.GetOffer(index);
  return lists.IsAvailableNow(index) &&
         (GetContent().HasUid(SheetId::InventoryItems, offer) || IsLootList(offer));
}

StoreItem LookupStoreItem(const PlayerModel& player, std::string_view store, std::string_view item,
                          int32_t quantity, int32_t index) {
  const StoreLists lists(store);
  lists.Validate();
  // With an index, the index alone selects the offer; `item` appears only in the error message and
  // `quantity` is not used. Callers who need these to match must compare them with the result.
  if (index >= 0) {
    if (index >= lists.GetCount() || !SellsItemNow(lists, index)) {
      throw FatalException(GameStatus::MetaInconsistent,
                           "Store item is not in available " + std::string(item));
    }
    return BuildItem(lists, store, index, GetGoods(player, lists, store, index));
  }
  // Without an index, the first match wins. Random offers are drawn before the comparison, so
  // `item` must name the goods, not the loot list.
  for (int32_t i = 0; i < lists.GetCount(); i++) {
    if (!SellsItemNow(lists, i)) continue;
    const Loot goods = GetGoods(player, lists, store, i);
    if (goods.Uid == item && goods.Quantity == quantity) return BuildItem(lists, store, i, goods);
  }
  throw FatalException(GameStatus::MetaInconsistent, "Inventory is not found " + std::string(item));
}

std::vector<std::shared_ptr<StoreItem>> LookupAllStoreItems(const PlayerModel& player,
                                                            std::string_view store) {
  const StoreLists lists(store);
  lists.Validate();
  std::vector<std::shared_ptr<StoreItem>> items;
  for (int32_t i = 0; i < lists.GetCount(); i++) {
    if (!SellsItemNow(lists, i)) continue;
    items.push_back(
        std::make_shared<StoreItem>(BuildItem(lists, store, i, GetGoods(player, lists, store, i))));
  }
  return items;
}

bool HasDrawnOffer(std::string_view store, int32_t first, int32_t last) {
  const StoreLists lists(store);
  // Both ends are inclusive and cut to the list: in a store with 4 offers, -3 to 10 checks 0 to 3.
  for (int32_t i = std::max(first, 0); i <= last && i < lists.GetCount(); i++) {
    if (IsLootList(lists.GetOffer(i)) && lists.IsAvailableNow(i)) return true;
  }
  return false;
}

static bool IsStarterPack(const Row& bundle) {
  return bundle.GetString(Bundles::Type) == "Starter";
}

/// Whether the bundle's own dates allow its sale now.
static bool IsBundleCurrent(const Row& row) {
  const auto get_time = [&](Column column, int64_t fallback) {
    const std::string_view date = row.GetString(column, "0");
    return date == "0" ? fallback : DateTimeUtils::ParseTime(date);
  };
  const int64_t now = GetNow();
  // Here the start is inclusive and the end exclusive, unlike in `StoreLists::IsAvailableNow`:
  // from 1000 to 2000, the bundle is current at 1000 but no longer at 2000.
  return get_time(Bundles::StartTime, 0) <= now && now < get_time(Bundles::EndTime, INT64_MAX);
}

/// `index`: where the bundle must be, since each index has its own price; -1 for anywhere.
static int32_t FindBundle(const StoreLists& lists, std::string_view bundle, int32_t index) {
  for (int32_t i = 0; i < lists.GetCount(); i++) {
    if (lists.GetOffer(i) == bundle && (index < 0 || i == index)) return i;
  }
  throw FatalException(GameStatus::MetaNotFound,
                       "Store bundle not found in Stores: " + std::string(bundle));
}

// An unknown bundle throws, but one whose own dates do not include now returns null, so callers
// must test for it. An empty `store` skips the price and the store's period.
std::shared_ptr<StoreBundle> LookupStoreBundle(const PlayerModel& player, std::string_view uid,
                                               std::string_view store, int32_t index) {
  const Row& row = GetContent().GetRow(SheetId::StoreBundles, uid);
  if (!row.Exists()) {
    throw FatalException(GameStatus::MetaNotFound, "Store bundle not found: " + std::string(uid));
  }
  if (!IsBundleCurrent(row)) return nullptr;

  auto bundle = std::make_shared<StoreBundle>();
  // These values stand if `store` is empty. Otherwise `Fill` sets the index to the place found,
  // which matters if `index` was -1.
  bundle->StoreIndex = index;
  bundle->Quantity = 1;
  bundle->LimitedTimeEnd = StorePurchasable::NO_END;
  if (!store.empty()) {
    const StoreLists lists(store);
    const int32_t place = FindBundle(lists, uid, index);
    lists.ValidatePrice(place);
    lists.Fill(*bundle, store, place);
    // The quantity list has not been validated, so a missing entry counts as 1.
    bundle->Quantity = lists.GetNumber(Stores::StoreQuantity, place, 1);
  }
  bundle->ItemUid = uid;
  bundle->DescriptionUid = GetText(row, Bundles::Description);
  bundle->LargeAsset = GetText(row, Bundles::LargeAsset);
  bundle->SmallAsset = GetText(row, Bundles::SmallAsset);
  bundle->DiscountPercentage = row.GetInt(Bundles::DiscountPercent);
  bundle->NumAvailable = row.GetInt(Bundles::PurchaseLimit);
  bundle->LimitedDuration = row.GetInt(Bundles::OfferDurationSeconds);
  bundle->IsStarterPack = IsStarterPack(row);

  // Must be copied before the player's own expiration replaces `LimitedTimeEnd` below; it keeps
  // the end of the store's period.
  bundle->LimitedTriggerPeriodEnd = bundle->LimitedTimeEnd;
  if (!bundle->IsStarterPack) {
    // A player's own time for the bundle replaces the store's end, whether it is earlier or later.
    // Starter packs skip this block, so their `EligibilityEnd` keeps its initial value, which then
    // goes into the seed.
    if (const auto* own_time = player.Store->LimitedDurationBundles.Find(uid)) {
      bundle->LimitedTimeEnd = (*own_time)->ExpirationTime;
    }
    bundle->EligibilityEnd = bundle->LimitedTimeEnd;
  }
  // The contents are random, but stay the same while the offer lasts. The sum may overflow if the
  // offer has no end.
  const auto seed = static_cast<int64_t>(static_cast<uint64_t>(bundle->EligibilityEnd) +
                                         static_cast<uint64_t>(int64_t{bundle->NumAvailable}));
  // An end of 1000 and a limit of 3 give the seed 1003. Changing either in the content also
  // changes what a running offer contains. The sum is unsigned because signed overflow would be
  // undefined.
  SharedRandom random = RewardUtils::GetLootRandom(ContextLocator::GetContext().PlayerId, seed);
  bundle->Items = RewardUtils::ResolveLootItems(row.GetString(Bundles::Items, ""), 1, random);
  return bundle;
}

/// Stores never list starter packs.
static bool SellsBundleNow(const Row& bundle) {
  // `Exists` comes first, since the list also holds items, which need not have a row among the
  // bundles.
  return bundle.Exists() && IsBundleCurrent(bundle) && !IsStarterPack(bundle);
}

std::vector<std::shared_ptr<StoreBundle>> LookupAvailableStoreBundles(const PlayerModel& player,
                                                                      std::string_view store) {
  const int64_t now = GetNow();
  const StoreLists lists(store);
  std::vector<std::shared_ptr<StoreBundle>> bundles;
  for (int32_t i = 0; i < lists.GetCount(); i++) {
    // `LookupStoreBundle` returns null for a bundle outside its own dates, and its result is used
    // below without a test, so this filter has to check the same dates beforehand.
    if (!SellsBundleNow(GetContent().GetRow(SheetId::StoreBundles, lists.GetOffer(i)))) continue;
    const auto bundle = LookupStoreBundle(player, lists.GetOffer(i), store, i);
    // The second period to pass, after the bundle's own dates: that of the store, or the player's
    // own end if there is one. Both ends are inclusive.
    if (bundle->LimitedTimeStart <= now && now <= bundle->LimitedTimeEnd) bundles.push_back(bundle);
  }
  return bundles;
}

// Needs no player and draws no contents. The store's period is returned but not tested, so bundles
// whose period there is over or has yet to begin are included.
std::vector<BundleTimes> LookupBundleTimes(std::string_view store) {
  const StoreLists lists(store);
  std::vector<BundleTimes> bundles;
  for (int32_t i = 0; i < lists.GetCount(); i++) {
    const Row& row = GetContent().GetRow(SheetId::StoreBundles, lists.GetOffer(i));
    if (!SellsBundleNow(row)) continue;
    bundles.push_back({.Uid = row.GetUid(),
                       .Start = lists.GetStart(i),
                       .End = lists.GetEnd(i),
                       .OwnSeconds = row.GetInt(Bundles::OfferDurationSeconds)});
  }
  return bundles;
}

std::vector<std::shared_ptr<StorePurchasable>> LookupAllPurchasable(const PlayerModel& player,
                                                                    std::string_view store) {
  std::vector<std::shared_ptr<StorePurchasable>> offers;
  for (const auto& item : LookupAllStoreItems(player, store)) offers.push_back(item);
  for (const auto& bundle : LookupAvailableStoreBundles(player, store)) offers.push_back(bundle);
  // Both lists are in order of the index but follow one another: items at 0 and 2 and a bundle at
  // 1 become 0, 1, 2. At equal indexes, the stable sort keeps the item first.
  std::stable_sort(offers.begin(), offers.end(),
                   [](const auto& a, const auto& b) { return a->StoreIndex < b->StoreIndex; });
  return offers;
}

int32_t CalculateScaledRestockPrice(const PlayerModel& player, const StoreItem& item) {
  const StoreActivity* activity = GetActivityForStoreIfExists(player, item.StoreUid);
  // Without a record there was no restock, so the first price applies.
  if (!item.CanRestock() || !activity) return item.RestockPrice;
  // The key holds the goods and quantity as built by `BuildItem`, so purchases must be counted
  // under the drawn item, not the loot list, for the price to rise.
  return GetTrueRestockCost(*activity, {item.ItemUid, item.Quantity, item.StoreIndex},
                            item.RestockPrice);
}

// Returns -1 if there is no sale or no time limit, as opposed to a remaining time. A sale is given
// by its dates as text, the limit by timestamps.
int64_t GetStorePurchasableTimeRemaining(const StorePurchasable& purchasable, bool for_sale) {
  if (for_sale) {
    return purchasable.HasSale() ? DateTimeUtils::GetTimeRemainingWithinDuration(
                                       *purchasable.SaleStart, *purchasable.SaleEnd)
                                 : -1;
  }
  return purchasable.HasTimeLimit() ? DateTimeUtils::GetTimeRemainingWithinDuration(
                                          purchasable.LimitedTimeStart, purchasable.LimitedTimeEnd)
                                    : -1;
}

}  // namespace Vantor::TarvoShared
