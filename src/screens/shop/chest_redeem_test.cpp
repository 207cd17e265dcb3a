#include <gtest/gtest.h>

#include <initializer_list>
#include <memory>
#include <string>
#include <utility>

#include "game/game_service.h"
#include "game/payloads/menu_payloads.h"
#include "platform/input/key_code.h"
#include "platform/system/exception.h"
#include "player_model/model/loot.h"
#include "player_model/rules/store_offers.h"
#include "screens/shop/chest_redeem_screen.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

/// "1m 0l2r": card 1 appears with "showMiddle", then 0 with "showLeft" and 2 with "showRight".
std::string Describe(int cards, int rows) {
  std::string text;
  for (const auto& step : GetRevealOrder(cards, rows)) {
    if (!text.empty()) text += ' ';
    for (const CardReveal& card : step) {
      const std::string_view trigger = card.Trigger;
      text += std::to_string(card.Index);
      text += trigger == "showMiddle" ? 'm' : trigger == "showLeft" ? 'l' : 'r';
    }
  }
  return text;
}

TEST(ChestRedeem, RevealsCardsFromTheMiddleOfEachRow) {
  EXPECT_EQ(Describe(0, 1), "");
  EXPECT_EQ(Describe(1, 1), "0m");
  EXPECT_EQ(Describe(3, 1), "1m 0l2r");
  EXPECT_EQ(Describe(4, 1), "1l2r 0l3r");
  EXPECT_EQ(Describe(5, 2), "1m4m 0l2r3l");
  EXPECT_EQ(Describe(8, 2), "1l2r5l6r 0l3r4l7r");
}

void OpenCrate(ScriptedPlayer& player, std::initializer_list<const char*> loot,
               ChestRedeemEventInfo crate = {}) {
  player.WaitForStart();
  player.WaitToSee("ui_main_menu");
  const auto item = std::make_shared<TarvoShared::StorePurchasable>();
  item->ItemUid = "crate_wood";
  crate.PurchasedItem = item;
  for (const char* uid : loot) {
    crate.Loot.push_back(
        std::make_shared<const TarvoShared::Loot>(TarvoShared::Loot{.Uid = uid, .Quantity = 1}));
  }
  SendClientEvent(EventId::ChestRedeemStarted, std::move(crate));
}

TEST(ChestRedeem, CannotBeLeftBeforeAllCardsAreShown) {
  ScriptedPlayer player({.Settings = {"IsTutorialDisabled=true"}});
  OpenCrate(player, {"item_cur_soft", "item_cur_hard", "item_cur_pvp"});
  player.WaitUntilGone("ui_main_menu");
  int glances = 0;
  player.WaitFor("the impatient player to be back home", [&] {
    if (player.Count("ui_reward_results/RewardItemImage") == 3) glances++;
    // Not by `Press`, which waits for a moment first.
    player.HoldKey(KeyCode::RETURN);
    player.Step();
    player.ReleaseKey(KeyCode::RETURN);
    player.Step();
    return player.Sees("ui_main_menu");
  });
  EXPECT_GT(glances, 2);
}

TEST(ChestRedeem, CanBeLeftAfterAFailedPurchase) {
  ScriptedPlayer player({.Settings = {"IsTutorialDisabled=true"}});
  player.GetServices().Grow({.Tutorials = {{"Script_tutorial_fue_arena2"}}});
  ChestRedeemEventInfo crate;
  const auto offer = std::make_shared<TarvoShared::StoreItem>();
  offer->ItemUid = "crate_wood";
  offer->Currency = "item_cur_soft";
  crate.PurchasableItem = offer;
  crate.IsInStock = true;
  crate.OnBuyAgain = [](ShopPurchaseEventData&) { throw InvalidOperationException("Sold out"); };
  OpenCrate(player, {"item_cur_soft"}, std::move(crate));
  player.Expect("Sold out");
  player.WaitToSee("ui_reward_results/BtnBuy1Template");
  player.Pass(ScriptedPlayer::REACTION_SECONDS);
  player.Click("ui_reward_results/BtnBuy1Template");
  player.Click("ui_reward_results/BtnContinueTemplate");
  player.WaitToSee("ui_main_menu");
}

TEST(ChestRedeem, ASquadInvitationShowsTheSquadsPortrait) {
  ScriptedPlayer player({.Settings = {"IsTutorialDisabled=true"}});
  OpenCrate(player, {"invite_geese", "item_cur_soft"});
  player.WaitToSee("ui_reward_results/SquadPortraitImage");
  player.Pass(2);
  player.Look("squad");
  EXPECT_EQ(player.Count("ui_reward_results/SquadPortraitImage"), 1);
  EXPECT_EQ(player.Count("ui_reward_results/RewardItemImage"), 1);
}

}  // namespace
}  // namespace Vantor
