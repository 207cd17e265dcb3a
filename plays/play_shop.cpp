// What a player does with money: buying, opening crates, and being short of it.

#include <gtest/gtest.h>

#include "content/lang.h"
#include "core/collections/tuples.h"
#include "game/event_observers.h"
#include "game/payloads/menu_payloads.h"
#include "player_meta/player_meta_utils.h"
#include "screens/shop/not_enough_currency_popup.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

int32_t Own(const char* item) { return PlayerMetaUtils::GetInventoryQuantity(item); }

struct Shopper : ScriptedPlayer {
  explicit Shopper(GrowArgs growth = {.IsRich = true}, PlayOptions options = {})
      : ScriptedPlayer(std::move(options)) {
    growth.Tutorials = TarvoShared::TextList{"Script_tutorial_fue_arena2"};
    GetServices().Grow(std::move(growth));
    WaitForStart();
    Reach("ui_main_menu/campaign");
  }

  void Open(ShopTabType tab) {
    SendClientEvent(EventId::ShopButtonClicked, Boxed(tab));
    WaitToSee("ui_shop");
  }
  void LookAt(std::string_view station) {
    Pass(1);
    Look(station);
  }
};

TEST(Shop, SellsOnThreeShelves) {
  Shopper player;
  player.Open(ShopTabType::Featured);
  player.LookAt("today");
  player.Click("Crates");
  player.LookAt("crates");
  player.Click("Exchange");
  player.LookAt("exchange");
}

TEST(Shop, OpensCratesOneAfterTheOther) {
  Shopper player;
  player.Open(ShopTabType::Chests);
  const int32_t pennies = Own("item_cur_soft");
  player.Click("crate_wood0/PrimaryButton");
  for (int i = 0; i < 12; i++) {
    player.Pass(0.25);
    player.Look("opening");
  }
  player.WaitToSee("Go on");
  player.LookAt("opened");
  player.Click("Go on");
  player.WaitToSee("ui_shop");
  EXPECT_LT(Own("item_cur_soft"), pennies);
  player.LookAt("back");
  player.WaitForBackend();
}

}  // namespace
}  // namespace Vantor
