// What a player does with money: buying, and being short of it.

#include <gtest/gtest.h>

#include "player_meta/player_meta_utils.h"
#include "screens/shop/not_enough_currency_popup.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

/// As a purchase does, whose rule would take the money.
struct Purchase {
  void Try(const std::string& currency, int32_t amount) {
    NotEnoughCurrencyPopupScreen::PayOrConvert({.Currency = currency,
                                                .Amount = amount,
                                                .Act = [this] { Bought++; },
                                                .OnGoToStore = [this] { WentToStore++; },
                                                .OnCancelled = [this] { Cancelled++; }});
  }

  int Bought = 0;
  int WentToStore = 0;
  int Cancelled = 0;
};

TEST(Payments, AreMadeUpInAmberOrRefusedWithAReason) {
  ScriptedPlayer player;
  player.GetServices().Grow({.IsRich = true});
  player.WaitForStart();
  player.Reach("ui_main_menu/campaign");
  const auto own = [](const char* item) { return PlayerMetaUtils::GetInventoryQuantity(item); };
  const int32_t pennies = own("item_cur_soft");
  const int32_t amber = own("item_cur_hard");
  Purchase purchase;

  purchase.Try("item_cur_soft", pennies);
  EXPECT_EQ(purchase.Bought, 1) << "at once";
  purchase.Try("item_cur_soft", pennies + 100);
  player.WaitToSee("100 × Pennies missing. Pay the rest in amber?");
  player.Look("pennies");
  player.Click("BtnPrimaryIconTemplate");
  EXPECT_EQ(purchase.Bought, 2);
  EXPECT_EQ(own("item_cur_soft"), pennies + 100);
  EXPECT_LT(own("item_cur_hard"), amber);
  player.WaitUntilGone("ui_generic_alert");

  purchase.Try("item_cur_soft", 2'000'000'000);
  player.Click("BtnPrimaryIconTemplate");
  player.WaitToSee("Too little amber");
  player.Look("amber");
  EXPECT_EQ(purchase.Cancelled, 0);
  player.Click("To the shop");
  EXPECT_EQ(purchase.WentToStore, 1);

  purchase.Try("item_cur_pvp", 2'000'000'000);
  player.Click("OK");
  purchase.Try("item_cur_hard", 2'000'000'000);
  player.Click("CloseButton");
  EXPECT_EQ(purchase.Cancelled, 2);
  EXPECT_EQ(purchase.Bought, 2);
  player.WaitForBackend();
}

}  // namespace
}  // namespace Vantor
