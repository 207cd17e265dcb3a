/*
 * Tests the purchase, restock, refresh and listing rules of stores against content that the tests
 * edit themselves. The fixture sets up a store with one offer and a player with known amounts of
 * both currencies; a test then changes cells, moves the clock and calls the rules. Purchases
 * refresh the store by themselves when that is due, so passing an hour before a purchase is enough
 * to renew the stock. Expected refusals are compared by their message, which makes the error texts
 * part of what is tested.
 */
#include <gtest/gtest.h>

#include <set>

#include "content/schema/economy_sheets.h"
#include "player_model/rules/account_rules.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/purchase_rules.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/store_activity.h"
#include "player_model/rules/store_refresh.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

using Numbers = std::vector<int32_t>;
using Stores = StoresColumnId;
using Texts = std::vector<std::string>;

class StoreTest : public testing::Test {
 protected:
  /// A store that sells two shards for 100 pennies, up to three times an hour.
  StoreTest() {
    // The lists of a store are parallel: entry 0 of each describes the offer at index 0. A test
    // that adds offers has to lengthen the other lists too.
    Set(Stores::StoreContent, Texts{"shard_rook"});
    Set(Stores::StoreQuantity, Numbers{2});
    Set(Stores::StoreDescription, Texts{"text"});
    Set(Stores::StoreFlag, Texts{"0"});
    Set(Stores::StoreCurrency, Texts{"item_cur_soft"});
    Set(Stores::StorePrice, Numbers{100});
    Set(Stores::StoreStock, Numbers{3});
    Set(Stores::RestockPrice, Numbers{50});
    Set(Stores::StorePackQuantity, Numbers{3});
    Set(Stores::StorePackPrice, Numbers{250});
    Set(Stores::RefreshInterval, 60);
    // Each restock costs 150 percent of the one before, up to 100: 50, then 75, then 100 instead
    // of 112.
    account_.SetConstant("STORE_RESTOCK_SCALING_FACTOR", "150");
    account_.SetConstant("STORE_RESTOCK_MAXIMUM_COST", "100");
    player_.Inventory->AddItem("item_cur_soft", 1000);
    // Enough for the first two restocks, 50 + 75, with 5 left, so that a third one must fail.
    player_.Inventory->AddItem("item_cur_hard", 130);
  }

  void Set(Pellix::Column column, Pellix::SheetSource::Cell cell) {
    account_.SetCell("shop", column, std::move(cell));
  }
  // Index 0 decides what is sold, so this also buys whatever else a test puts there, such as a
  // crate or a loot list, and uses the quantity in the content instead of 2.
  PurchaseResult Buy(bool is_pack = false) {
    return PurchaseItem(player_, "shop", "shard_rook", 2, 0, is_pack);
  }
  /// Whether the rule fails with a message that contains `words`, and changes nothing.
  testing::AssertionResult Refuses(auto&& rule, std::string_view words) {
    const std::string refusal = account_.RefusalOf(rule);
    // A rule that succeeds gives an empty refusal, which doesn't contain the words, so an
    // unexpected success fails the test too.
    if (refusal.find(words) != std::string::npos) return testing::AssertionSuccess();
    return testing::AssertionFailure() << refusal;
  }

  // Must be declared before `player_`, which is initialized from it.
  TestAccount account_;
  PlayerModel& player_ = *account_.Player;
};

TEST_F(StoreTest, SellsItsStockAndThenRestocksForAmethyst) {
  for (int i = 0; i < 3; i++) EXPECT_EQ(Buy().RestockPrice, 0);
  EXPECT_EQ(player_.Inventory->GetQuantity("shard_rook"), 6);
  EXPECT_EQ(GetSoftCurrency(player_), 700);
  // The fourth purchase finds the stock of three used up and restocks. It takes hard currency
  // alone, so the soft currency stays at 700.
  const PurchaseResult restock = Buy();
  EXPECT_EQ(restock.RestockPrice, 50);
  EXPECT_EQ(restock.RestockCount, 1);
  EXPECT_EQ(GetSoftCurrency(player_), 700);
  // Two purchases, not three, use up the new stock, because the one that restocked counts toward
  // it.
  for (int i = 0; i < 2; i++) Buy();
  EXPECT_EQ(Buy().RestockPrice, 75);
  EXPECT_EQ(GetHardCurrency(player_), 5);
  for (int i = 0; i < 2; i++) Buy();
  // Four paid purchases since the first restock leave 700 - 400 = 300 soft currency, which would
  // suffice; the 5 in hard currency don't.
  EXPECT_TRUE(Refuses([&] { Buy(); },
                      "NotEnoughResources: Error trying to purchaseItem shard_rook (x2) from shop "
                      "error='not in stock "
                      "and can restock but not enough hard currency' isPack=False "
                      "currency=item_cur_soft price=100 inventory=300"));
  // A full refresh interval renews the stock for free and ends the need to restock.
  account_.PassSeconds(3600);
  EXPECT_EQ(Buy().RestockPrice, 0);
}

TEST_F(StoreTest, SellsPacksWhileTheStockSuffices) {
  // A pack is 3 purchases of 2 shards for 250 instead of 300, and uses up the whole stock at once.
  EXPECT_EQ(Buy(/*is_pack=*/true).Rewards.at(0).Quantity, 6);
  EXPECT_EQ(GetSoftCurrency(player_), 750);
  // A negative price means that the offer can't be restocked; 0 would still allow it.
  Set(Stores::RestockPrice, Numbers{-1});
  EXPECT_TRUE(Refuses([&] { Buy(); },
                      "NotEnoughStock: Error trying to purchaseItem shard_rook (x2) from shop "
                      "error='not in stock and cannot restock'"));
  EXPECT_EQ(
      GetOfferPrice(player_, LookupStoreItem(player_, "shop", "", 0, 0), /*is_pack=*/false).Amount,
      100)
      << "cards show it beside the tokens that the player has";
  // A pack is now larger than the whole stock, but nothing has been bought that could be restocked.
  account_.PassSeconds(3600);
  Set(Stores::RestockPrice, Numbers{50});
  Set(Stores::StoreStock, Numbers{2});
  // The new record has no purchases, unlike the old one, so a pack of 3 exceeds the stock of 2
  // with nothing to reset.
  player_.Store = std::make_shared<Store>();
  EXPECT_TRUE(Refuses([&] { Buy(/*is_pack=*/true); },
                      "CannotRestock: Tried to restock when there were no purchases."));
}

TEST_F(StoreTest, IsCheaperDuringASale) {
  Set(Stores::SalePrice, Numbers{60});
  Set(Stores::SaleStart, Texts{"2026-06-22T00:00:00.000"});
  Set(Stores::SaleEnd, Texts{"2026-06-22T12:00:00.000"});
  // Leaves 60, exactly the sale price, to check that a player can spend his last coin.
  DeductResource(player_, "item_cur_soft", 940);
  EXPECT_EQ(
      GetOfferPrice(player_, LookupStoreItem(player_, "shop", "", 0, 0), /*is_pack=*/false).Amount,
      60);
  Buy();
  EXPECT_EQ(GetSoftCurrency(player_), 0) << "who has its price can have it";
  player_.Inventory->AddItem("item_cur_soft", 100);
  // One second later the sale is over. The purchase takes all 100; at the sale price, 40 would be
  // left.
  account_.PassSeconds(1);
  Buy();
  EXPECT_EQ(GetSoftCurrency(player_), 0);
}

TEST_F(StoreTest, SellsAnOfferOnlyDuringItsLimitedTime) {
  // With a start but no end, `HasTimeLimit` is false and the offer is listed. A purchase checks
  // the start nevertheless, and is refused one second earlier.
  Set(Stores::LimitedTimeStart, Texts{"2026-06-22T12:00:00.000"});
  EXPECT_EQ(LookupAllStoreItems(player_, "shop").size(), 1U) << "one list alone hides nothing";
  account_.PassSeconds(-1);
  EXPECT_TRUE(Refuses([&] { Buy(); },
                      "NotWithinDuration: Error trying to purchaseItem shard_rook (x2) from shop "
                      "error='time ran out'"));
  Set(Stores::LimitedTimeEnd, Texts{"2026-06-22T12:00:01.000"});
  // The steps of one second fall outside, inside and again outside the limited time. Listing and
  // buying must agree at each of them.
  for (const bool is_sold : {false, true, false}) {
    account_.PassSeconds(1);
    EXPECT_EQ(LookupAllStoreItems(player_, "shop").size(), is_sold ? 1U : 0U);
    EXPECT_EQ(account_.RefusalOf([&] { Buy(); }).empty(), is_sold);
  }
}

TEST_F(StoreTest, ARefreshUpdatesTheExistingRecords) {
  Buy();
  // Keeps pointers to the records from before the refresh. The refresh must change these objects
  // in place, since code that holds them would otherwise see old data.
  const auto store = player_.Store;
  const auto activity = store->PurchaseHistory.Get("shop");
  account_.PassSeconds(3600);
  Buy();
  EXPECT_EQ(player_.Store, store);
  // Exactly one interval has passed, so the remainder is 0 and the refresh time equals the current
  // time.
  EXPECT_EQ(activity->LastRefreshTime, account_.Context.Time);
}

TEST_F(StoreTest, EverythingIsInStockIfTheStoreHasNoRecord) {
  // A store that is never refreshed gets no record from `AutoRefresh`, which would otherwise
  // create one at the first purchase.
  Set(Stores::RefreshInterval, -1);
  Set(Stores::StoreStock, Numbers{2});
  Set(Stores::RestockPrice, Numbers{-1});
  Set(Stores::StoreContent, Texts{"loot_any_shard"});
  // The pack of 3 exceeds the stock of 2. This refusal must not leave a record behind, or the
  // purchase below would be refused as well.
  EXPECT_TRUE(Refuses([&] { Buy(/*is_pack=*/true); }, "NotEnoughStock"));
  // Without a record of the store, everything is in stock.
  Set(Stores::StoreContent, Texts{"shard_rook"});
  EXPECT_EQ(Buy(/*is_pack=*/true).Rewards.at(0).Quantity, 6);
}

TEST_F(StoreTest, RefusesToSellEmptyCratesAndLootLists) {
  // The container has a quantity but no items, so a crate that refers to it gives nothing.
  account_.SetCell("hollow", ItemContainersColumnId::ItemQuantity, Numbers{1});
  account_.SetCell("crate_wood", InventoryItemsColumnId::ItemRefUid, std::string("hollow"));
  Set(Stores::StoreContent, Texts{"crate_wood"});
  EXPECT_TRUE(Refuses([&] { Buy(); }, "MetaInconsistent: Chest loot is empty crate_wood"));
  const Pellix::Column items = LootListsColumnId::Item;
  // Replaces every entry but keeps their number, so that any draw gives the empty container and
  // the list still matches its other columns.
  const size_t count = account_.Content.GetStringArray("loot_any_shard", items).size();
  account_.SetCell("loot_any_shard", items, Texts(count, "hollow"));
  Set(Stores::StoreContent, Texts{"loot_any_shard"});
  EXPECT_TRUE(Refuses([&] { Buy(); }, "MetaInconsistent: Store loot is empty loot_any_shard"));
}

TEST_F(StoreTest, RefusesToSellABundleWithoutAPrice) {
  // Index -1 looks the bundle up by its name. The steps below fill in one missing list at a time,
  // so each refusal comes from the next check.
  const auto buy = [&] { PurchaseBundle(player_, "stall", "bundle_regatta", -1); };
  account_.SetCell("stall", Stores::StoreContent, Texts{"bundle_regatta"});
  EXPECT_TRUE(Refuses(buy, "MetaInconsistent: Store has inconsistent currency list."));
  account_.SetCell("stall", Stores::StoreCurrency, Texts{"item_cur_hard"});
  EXPECT_TRUE(Refuses(buy, "MetaInconsistent: Store has inconsistent price list."));
  // One more than the 130 that the player has.
  account_.SetCell("stall", Stores::StorePrice, Numbers{131});
  EXPECT_TRUE(
      Refuses(buy, "NotEnoughResources: Error trying to purchaseBundle bundle_regatta from stall"));
}

TEST_F(StoreTest, RemovesTheRecordOfABundleWhoseOfferHasExpired) {
  // The player's own time is 48 hours, far longer than the offer in the shop, which ends at 13:00
  // on the first day.
  account_.SetCell("bundle_regatta", StoreBundlesColumnId::OfferDurationSeconds, 172'800);
  Set(Stores::StoreContent, Texts{"bundle_regatta"});
  Set(Stores::LimitedTimeEnd, Texts{"2026-06-22T13:00:00.000"});
  // Replaces the content of this store so that it doesn't offer the bundle as well.
  account_.SetCell("store_featured", Stores::StoreContent, Texts{"shard_rook"});
  const int64_t start = account_.Context.Time;
  const struct {
    int64_t hours;
    // At 47 hours the offer is over but the player's time isn't, so the record stays. It goes at
    // exactly 48, and at 49 it must not come back.
    bool is_remembered;
  } cases[] = {{0, true}, {47, true}, {48, false}, {49, false}};
  for (const auto& c : cases) {
    account_.Context.Time = start + c.hours * 3'600'000;
    AutoRefreshAllStoresAsNeeded(player_);
    // Nothing may be due right after an update, or callers that check first would update forever.
    EXPECT_FALSE(IsAnyStoreRefreshDue(player_));
    EXPECT_EQ(player_.Store->LimitedDurationBundles.ContainsKey("bundle_regatta"), c.is_remembered)
        << c.hours;
  }
}

TEST_F(StoreTest, ABundlesPurchaseLimitAppliesAtEveryIndex) {
  using Bundles = StoreBundlesColumnId;
  Set(Stores::StoreContent, Texts{"bundle_regatta", "bundle_lanterns"});
  Set(Stores::StorePrice, Numbers{100, 100});
  Set(Stores::StoreStock, Numbers{1, 1});
  Set(Stores::StoreCurrency, Texts(2, "item_cur_soft"));
  account_.SetCell("bundle_regatta", Bundles::PurchaseLimit, 1);
  PurchaseBundle(player_, "shop", "bundle_regatta", 0);
  const auto is_in_stock = [&](std::string_view bundle, int32_t place) {
    return IsItemInStock(GetActivityForStoreIfExists(player_, "shop"), {bundle, 1, place}, 1, 1);
  };
  // At index 1, as if an offer had been added above the bundle: before and after a refresh.
  EXPECT_FALSE(is_in_stock("bundle_regatta", 1));
  // Clears the purchases of the current period; the purchase limit has to outlast that.
  ResetStatistics(GetActivityForStore(player_, "shop"));
  EXPECT_FALSE(is_in_stock("bundle_regatta", 1));
  // Another bundle at the same index is still for sale, so the limit follows the bundle and not
  // its place.
  EXPECT_TRUE(is_in_stock("bundle_lanterns", 1));
}

TEST_F(StoreTest, RefreshesInWholePeriodsSinceTheFirstVisit) {
  const int64_t first = account_.Context.Time;
  // Moves the clock to a time after the first visit and returns the recorded refresh time, both in
  // seconds since that visit.
  const auto refresh = [&](int64_t seconds) {
    account_.Context.Time = first + seconds * 1000;
    AutoRefresh(player_, "shop", /*is_seen=*/true);
    return (GetActivityForStoreIfExists(player_, "shop")->LastRefreshTime - first) / 1000;
  };
  EXPECT_EQ(refresh(0), 0);
  EXPECT_EQ(refresh(3599), 0);
  // The first visit only started the interval and returned before marking the store as seen.
  EXPECT_FALSE(HasSeen(player_, "shop"));
  EXPECT_EQ(refresh(3600), 3600);
  EXPECT_TRUE(HasSeen(player_, "shop"));
  EXPECT_EQ(LastSeen(player_, "shop"), account_.Context.Time);
  // 16,200 seconds have passed since the refresh at 3600. The remainder of 1800 is taken off the
  // current time of 19,800, which gives 18,000.
  EXPECT_EQ(refresh(5 * 3600 + 1800), 5 * 3600);
  // A clock that was set back must neither refresh the store nor move its recorded time.
  EXPECT_EQ(refresh(10), 5 * 3600);
}

TEST_F(StoreTest, ReportsTheFirstListOfWrongLength) {
  const Numbers n = {1, 1};
  const Texts t = {"0", "0"};
  // In reverse order of checking: the error of each list hides those of the lists before it.
  const struct {
    Pellix::Column column;
    Pellix::SheetSource::Cell two;
    std::string name;
  } cases[] = {
      {Stores::UiVfxName, t, "uiVfxName"},
      {Stores::UiCardTag, t, "uiCardTag"},
      {Stores::StorePackPrice, n, "packQuantities"},
      {Stores::LimitedTimeEnd, t, "limitedTimeEnds"},
      {Stores::LimitedTimeStart, t, "limitedTimeStarts"},
      {Stores::SaleEnd, t, "saleEnd"},
      {Stores::SaleStart, t, "saleStart"},
      {Stores::SalePrice, n, "salePrice"},
      {Stores::RestockPrice, n, "restockPrice"},
      {Stores::StorePrice, n, "price"},
      {Stores::StoreCurrency, t, "currency"},
      {Stores::StoreFlag, t, "flags"},
      {Stores::BonusQuantity, n, "bonusQty"},
      {Stores::BonusContent, t, "bonusUid"},
      {Stores::StoreStock, n, "stock"},
      {Stores::AssetName, t, "asset"},
      {Stores::StoreDescription, t, "description"},
      {Stores::StoreQuantity, n, "quantity"},
  };
  for (const auto& c : cases) {
    // The store has one offer, so two entries are one too many. Earlier cells stay wrong on
    // purpose: the order of the cases matters, and a new check needs its case at the matching
    // place.
    Set(c.column, c.two);
    EXPECT_EQ(account_.RefusalOf([&] { Buy(); }),
              "MetaInconsistent: Store has inconsistent " + c.name + " list.");
  }
}

TEST_F(StoreTest, ListsItemsAndBundlesInItsOrder) {
  // Starter packs aren't listed, and neither is `junk`, which is no known item or bundle. The
  // other three keep their order.
  account_.SetCell("bundle_first_week", StoreBundlesColumnId::Type, "Starter");
  Set(Stores::StoreContent,
      Texts{"shard_rook", "bundle_regatta", "bundle_first_week", "crate_wood", "junk"});
  for (const Pellix::Column list : {Stores::StoreDescription, Stores::StoreFlag}) {
    // Lists of another length would make the store inconsistent and hide what is tested here.
    Set(list, Texts(5, "0"));
  }
  Set(Stores::StoreCurrency, Texts(5, "item_cur_soft"));
  for (const Pellix::Column list :
       {Stores::StoreQuantity, Stores::StorePrice, Stores::StoreStock, Stores::RestockPrice,
        Stores::StorePackQuantity, Stores::StorePackPrice}) {
    Set(list, Numbers(5, 1));
  }
  Texts listed;
  for (const auto& offer : LookupAllPurchasable(player_, "shop")) listed.push_back(offer->ItemUid);
  EXPECT_EQ(listed, (Texts{"shard_rook", "bundle_regatta", "crate_wood"}));
}

TEST_F(StoreTest, RefusesInvalidContentAndUnknownOffers) {
  const struct {
    Pellix::Column column;
    Pellix::SheetSource::Cell bad;
    Pellix::SheetSource::Cell good;
    const char* error;
  } cases[] = {
      {Stores::StorePrice, Numbers{1001}, Numbers{100},
       "error='in stock but not enough resources'"},
      {Stores::StorePrice, Numbers{-100}, Numbers{100}, "MetaInconsistent: Invalid amount: -100"},
      {Stores::StoreQuantity, Numbers{-2}, Numbers{2}, "MetaInconsistent: Invalid amount: -2"},
  };
  for (const auto& c : cases) {
    Set(c.column, c.bad);
    EXPECT_TRUE(Refuses([&] { Buy(); }, c.error));
    // Restores the cell, so that the next case fails for its own reason.
    Set(c.column, c.good);
  }
  // Fits in an `int32_t`, but two shards for each purchase would make 4,000,000,000, which
  // doesn't.
  Set(Stores::StorePackQuantity, Numbers{2'000'000'000});
  EXPECT_TRUE(
      Refuses([&] { Buy(/*is_pack=*/true); }, "MetaInconsistent: Invalid count: 2000000000"));
  // Index 7 is past the end of the list, while -1 below searches for the item; the two fail with
  // different errors.
  EXPECT_TRUE(Refuses([&] { PurchaseItem(player_, "shop", "x", 1, 7, /*is_pack=*/false); },
                      "MetaInconsistent: Store item is not in available x"));
  EXPECT_TRUE(Refuses([&] { PurchaseItem(player_, "shop", "x", 1, -1, /*is_pack=*/false); },
                      "MetaInconsistent: Inventory is not found x"));
  EXPECT_TRUE(Refuses([&] { PurchaseItem(player_, "none", "x", 1, 0, /*is_pack=*/false); },
                      "MetaInconsistent: Store has empty item list."));
}

TEST_F(StoreTest, KeepsARandomOfferUntilItIsRefreshed) {
  Set(Stores::StoreContent, Texts{"loot_any_shard"});
  Set(Stores::StoreStock, Numbers{1});
  // Starts the interval, so that the refreshes in the loop are due after each hour.
  AutoRefresh(player_, "shop", /*is_seen=*/true);
  const std::string before = account_.GetJson();
  const std::string offer = LookupAllStoreItems(player_, "shop").at(0)->ItemUid;
  EXPECT_EQ(offer.substr(0, 6), "shard_");
  // Looking at a drawn offer must not change the player's data.
  EXPECT_EQ(account_.GetJson(), before);
  std::set<std::string> offers;
  for (int hour = 0; hour < 24; hour++) {
    // The list and the single lookup must show the same draw, or a player could buy something
    // other than what he saw.
    EXPECT_EQ(LookupAllStoreItems(player_, "shop").at(0)->ItemUid,
              LookupStoreItem(player_, "shop", "", 0, 0).ItemUid);
    offers.insert(LookupAllStoreItems(player_, "shop").at(0)->ItemUid);
    account_.PassSeconds(3600);
    AutoRefresh(player_, "shop", /*is_seen=*/true);
  }
  // 24 periods must give at least three different shards, which shows that a refresh draws again.
  EXPECT_GT(offers.size(), 2U);
}

TEST_F(StoreTest, OffersABundleToEachPlayerForALimitedTime) {
  using Bundles = StoreBundlesColumnId;
  Set(Stores::StoreContent, Texts{"bundle"});
  account_.SetCell("bundle", Bundles::Items, std::string("item_cur_xp"));
  account_.SetCell("bundle", Bundles::OfferDurationSeconds, 3600);
  account_.SetCell("bundle", Bundles::EndTime, std::string("2026-06-23T00:00:00.000"));
  const auto buy = [&] { PurchaseBundle(player_, "shop", "bundle", -1); };
  // Begins the player's own hour, without which the bundle wouldn't have the record checked next.
  AutoRefreshAllStoresAsNeeded(player_);
  EXPECT_EQ(player_.Store->LimitedDurationBundles.Get("bundle")->ExpirationTime,
            account_.Context.Time + 3'600'000);
  EXPECT_EQ(LookupAllPurchasable(player_, "shop").size(), 1U);
  buy();
  EXPECT_EQ(player_.Inventory->GetQuantity("item_cur_xp"), 1);
  EXPECT_EQ(GetSoftCurrency(player_), 900);
  // One second past the player's hour the bundle is no longer listed, although its own period
  // still runs.
  account_.PassSeconds(3601);
  EXPECT_TRUE(LookupAllPurchasable(player_, "shop").empty());
  // Another day passes the end of the bundle's period too. The refusal must still speak of time,
  // not of an unknown bundle.
  account_.PassSeconds(86'400);
  EXPECT_TRUE(Refuses(buy, "NotWithinDuration: Error trying to purchaseBundle bundle from shop"));
  EXPECT_TRUE(Refuses([&] { PurchaseBundle(player_, "shop", "none", -1); },
                      "MetaNotFound: Store bundle not found: none"));
  // Removes the end date, so that the next refusal is about the store, which doesn't sell the
  // bundle, and not about time.
  account_.SetCell("bundle", Bundles::EndTime, std::string("0"));
  EXPECT_TRUE(Refuses([&] { PurchaseBundle(player_, "store_crates", "bundle", 0); },
                      "MetaNotFound: Store bundle not found in Stores: bundle"));
  EXPECT_TRUE(Refuses([&] { PurchaseBundle(player_, "", "bundle", -1); },
                      "InvalidArgument: Error trying to purchaseBundle bundle from "));
}

TEST_F(StoreTest, GivesTheFreeCrateAtScheduledTimes) {
  account_.SetConstant("DAILY_CRATE_REWARD_TIMES", "9:00,21:00");
  EXPECT_FALSE(TryClaimDailyCrate(account_.Player).empty());
  EXPECT_TRUE(TryClaimDailyCrate(account_.Player).empty());
  // Nine hours reach the next scheduled time. A rule that waits a full day after a claim would
  // still refuse here.
  account_.PassSeconds(9 * 3600);
  EXPECT_FALSE(TryClaimDailyCrate(account_.Player).empty());
}

}  // namespace
}  // namespace Vantor::TarvoShared
