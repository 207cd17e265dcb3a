#include <gtest/gtest.h>

#include <set>

#include "content/schema/economy_sheets.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/purchase_rules.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/store_activity.h"
#include "testing/error_of.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

using Numbers = std::vector<int32_t>;
using Stores = StoresColumnId;
using Texts = std::vector<std::string>;

class StoreTest : public testing::Test {
 protected:
  /// A store with one offer: a shard for 100 pennies, 3 of them an hour.
  StoreTest() {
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
    account_.SetConstant("STORE_RESTOCK_SCALING_FACTOR", "150");
    account_.SetConstant("STORE_RESTOCK_MAXIMUM_COST", "100");
    player_.Inventory->AddItem("item_cur_soft", 1000);
    player_.Inventory->AddItem("item_cur_hard", 130);
  }

  void Set(Pellix::Column column, Pellix::SheetSource::Cell cell) {
    account_.SetCell("shop", column, std::move(cell));
  }
  PurchaseResult Buy(bool is_pack = false) {
    return PurchaseItem(player_, "shop", "shard_rook", 2, 0, is_pack);
  }
  /// Whether the rule fails with such words and changes nothing.
  testing::AssertionResult Refuses(auto&& rule, std::string_view words) {
    const std::string refusal = account_.RefusalOf(rule);
    if (refusal.find(words) != std::string::npos) return testing::AssertionSuccess();
    return testing::AssertionFailure() << refusal;
  }

  TestAccount account_;
  PlayerModel& player_ = *account_.Player;
};

TEST_F(StoreTest, SellsWhatIsThereAndThenFillsUpForAmber) {
  for (int i = 0; i < 3; i++) EXPECT_EQ(Buy().RestockPrice, 0);
  EXPECT_EQ(player_.Inventory->GetQuantity("shard_rook"), 6);
  EXPECT_EQ(GetSoftCurrency(player_), 700);
  const PurchaseResult restock = Buy();
  EXPECT_EQ(restock.RestockPrice, 50);
  EXPECT_EQ(restock.RestockCount, 1);
  EXPECT_EQ(GetSoftCurrency(player_), 700);
  for (int i = 0; i < 2; i++) Buy();
  EXPECT_EQ(Buy().RestockPrice, 75);
  EXPECT_EQ(GetHardCurrency(player_), 5);
  for (int i = 0; i < 2; i++) Buy();
  EXPECT_TRUE(Refuses([&] { Buy(); },
                      "Error trying to purchaseItem shard_rook (x2) from shop error='not in stock "
                      "and can restock but not enough hard currency' isPack=False "
                      "currency=item_cur_soft price=100 inventory=300"));
  account_.PassSeconds(3600);
  EXPECT_EQ(Buy().RestockPrice, 0);
}

TEST_F(StoreTest, SellsPacks) {
  EXPECT_EQ(Buy(true).Rewards.at(0).Quantity, 6);
  EXPECT_EQ(GetSoftCurrency(player_), 750);
  Set(Stores::RestockPrice, Numbers{-1});
  EXPECT_TRUE(Refuses([&] { Buy(); }, "error='not in stock and cannot restock'"));
  // An empty offer cannot be filled up for a pack that is larger than the stock.
  account_.PassSeconds(3600);
  Set(Stores::RestockPrice, Numbers{50});
  Set(Stores::StoreStock, Numbers{2});
  player_.Store = std::make_shared<Store>();
  EXPECT_TRUE(Refuses([&] { Buy(true); }, "Tried to restock when there were no purchases."));
}

TEST_F(StoreTest, IsCheaperDuringASale) {
  Set(Stores::SalePrice, Numbers{60});
  Set(Stores::SaleStart, Texts{"2026-06-22T00:00:00.000"});
  Set(Stores::SaleEnd, Texts{"2026-06-22T12:00:00.000"});
  Buy();
  EXPECT_EQ(GetSoftCurrency(player_), 940);
  account_.PassSeconds(1);
  Buy();
  EXPECT_EQ(GetSoftCurrency(player_), 840);
}

TEST_F(StoreTest, KeepsItsHoursAlignedToTheFirstVisit) {
  const int64_t first = account_.Context.Time;
  const auto refresh = [&](int64_t seconds) {
    account_.Context.Time = first + seconds * 1000;
    AutoRefresh(player_, "shop", true);
    return (FindStoreActivity(player_, "shop")->LastRefreshTime - first) / 1000;
  };
  EXPECT_EQ(refresh(0), 0);
  EXPECT_EQ(refresh(3599), 0);
  EXPECT_EQ(refresh(3600), 3600);
  EXPECT_EQ(refresh(5 * 3600 + 1800), 5 * 3600);
  EXPECT_EQ(refresh(10), 5 * 3600);
}

TEST_F(StoreTest, RefusesContentThatDoesNotFitTogether) {
  const struct {
    Pellix::Column column;
    Pellix::SheetSource::Cell bad;
    Pellix::SheetSource::Cell good;
    const char* error;
  } cases[] = {
      {Stores::StorePrice, Numbers{100, 1}, Numbers{100}, "Store has inconsistent price list."},
      {Stores::UiCardTag, Texts{"a", "b"}, Texts{"a"}, "Store has inconsistent uiCardTag list."},
      {Stores::StorePrice, Numbers{-100}, Numbers{100}, "Invalid amount: -100"},
      {Stores::StoreQuantity, Numbers{-2}, Numbers{2}, "Invalid amount: -2"},
  };
  for (const auto& c : cases) {
    Set(c.column, c.bad);
    EXPECT_TRUE(Refuses([&] { Buy(); }, c.error));
    Set(c.column, c.good);
  }
  EXPECT_TRUE(Refuses([&] { PurchaseItem(player_, "shop", "x", 1, 7, false); },
                      "Store item is not in available x"));
  EXPECT_TRUE(Refuses([&] { PurchaseItem(player_, "shop", "x", 1, -1, false); },
                      "Inventory is not found x"));
  EXPECT_TRUE(Refuses([&] { PurchaseItem(player_, "none", "x", 1, 0, false); },
                      "Store has empty item list."));
}

TEST_F(StoreTest, DrawsTheSameOfferUntilItFillsUp) {
  Set(Stores::StoreContent, Texts{"loot_any_shard"});
  Set(Stores::StoreStock, Numbers{1});
  AutoRefresh(player_, "shop", true);
  const std::string before = account_.GetJson();
  const std::string offer = LookupAllStoreItems(player_, "shop").at(0)->ItemUid;
  EXPECT_EQ(offer.substr(0, 6), "shard_");
  EXPECT_EQ(account_.GetJson(), before);
  std::set<std::string> offers;
  for (int hour = 0; hour < 24; hour++) {
    EXPECT_EQ(LookupAllStoreItems(player_, "shop").at(0)->ItemUid,
              LookupStoreItem(player_, "shop", "", 0, 0).ItemUid);
    offers.insert(LookupAllStoreItems(player_, "shop").at(0)->ItemUid);
    account_.PassSeconds(3600);
    AutoRefresh(player_, "shop", true);
  }
  EXPECT_GT(offers.size(), 2U);
}

TEST_F(StoreTest, OffersBundlesForATimeOfThePlayersOwn) {
  using Bundles = StoreBundlesColumnId;
  Set(Stores::StoreContent, Texts{"bundle"});
  account_.SetCell("bundle", Bundles::Items, std::string("item_cur_xp"));
  account_.SetCell("bundle", Bundles::OfferDurationSeconds, 3600);
  account_.SetCell("bundle", Bundles::EndTime, std::string("2026-06-23T00:00:00.000"));
  const auto buy = [&] { PurchaseBundle(player_, "shop", "bundle", -1); };
  AutoRefreshAllStoresAsNeeded(player_);
  EXPECT_EQ(player_.Store->LimitedDurationBundles.Get("bundle")->ExpirationTime,
            account_.Context.Time + 3'600'000);
  EXPECT_EQ(LookupAllPurchasable(player_, "shop").size(), 1U);
  buy();
  EXPECT_EQ(player_.Inventory->GetQuantity("item_cur_xp"), 1);
  EXPECT_EQ(GetSoftCurrency(player_), 900);
  account_.PassSeconds(3601);
  EXPECT_TRUE(LookupAllPurchasable(player_, "shop").empty());
  account_.PassSeconds(86'400);
  EXPECT_TRUE(Refuses(buy, "Error trying to purchaseBundle bundle from shop"));
  EXPECT_TRUE(Refuses([&] { PurchaseBundle(player_, "shop", "none", -1); },
                      "Store bundle not found: none"));
  account_.SetCell("bundle", Bundles::EndTime, std::string("0"));
  EXPECT_TRUE(Refuses([&] { PurchaseBundle(player_, "store_crates", "bundle", 0); },
                      "Store bundle not found in Stores: bundle"));
  EXPECT_TRUE(Refuses([&] { PurchaseBundle(player_, "", "bundle", -1); },
                      "Error trying to purchaseBundle bundle from "));
}

TEST_F(StoreTest, GivesACrateAtSetHours) {
  account_.SetConstant("DAILY_CRATE_REWARD_TIMES", "9:00,21:00");
  EXPECT_FALSE(TryClaimDailyCrate(account_.Player).empty());
  EXPECT_TRUE(TryClaimDailyCrate(account_.Player).empty());
  account_.PassSeconds(9 * 3600);
  EXPECT_FALSE(TryClaimDailyCrate(account_.Player).empty());
}

}  // namespace
}  // namespace Vantor::TarvoShared
