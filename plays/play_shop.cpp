// Buying, opening crates, and lacking money.

#include <gtest/gtest.h>

#include "content/content_database.h"
#include "content/schema/economy_sheets.h"
#include "core/collections/tuples.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/payloads/menu_payloads.h"
#include "platform/input/input.h"
#include "platform/input/key_code.h"
#include "platform/scenes/scene_object.h"
#include "platform/system/console.h"
#include "platform/ui/image.h"
#include "player_meta/player_meta_utils.h"
#include "player_meta/shop_tabs.h"
#include "player_model/game_status.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/store_activity.h"
#include "player_model/rules/store_offers.h"
#include "screens/shop/shop_purchase.h"
#include "testing/play/scripted_player.h"
#include "testing/play/sight.h"
#include "testing/sample_files.h"
#include "testing/test_script.h"
#include "ui/framework/element_factory.h"
#include "ui/framework/screen_manager.h"
#include "ui/widgets/ui_vfx_manager.h"

namespace Vantor {
namespace {

constexpr double kDay = 86'400;

int32_t Own(const char* item) { return PlayerMetaUtils::GetInventoryQuantity(item); }

struct Purse {
  int32_t Pennies = 0;
  int32_t Amethyst = 0;
  int32_t Ribbons = 0;
  int32_t Tokens = 0;

  static Purse Look() {
    return {Own("item_cur_soft"), Own("item_cur_hard"), Own("item_cur_pvp"),
            Own("item_cur_code_c")};
  }
  friend bool operator==(const Purse&, const Purse&) = default;
  friend Purse operator-(const Purse& a, const Purse& b) {
    return {a.Pennies - b.Pennies, a.Amethyst - b.Amethyst, a.Ribbons - b.Ribbons,
            a.Tokens - b.Tokens};
  }
  friend std::ostream& operator<<(std::ostream& stream, const Purse& purse) {
    return stream << purse.Pennies << " pennies, " << purse.Amethyst << " amethyst, "
                  << purse.Ribbons << " ribbons, " << purse.Tokens << " tokens";
  }
};

/// An experienced player at the hub, with the money in `purse` and the rewards of the first login.
struct Shopper : ScriptedPlayer {
  explicit Shopper(const Purse& purse, double seconds_later = 0, int screen_width = 1334)
      : ScriptedPlayer({.ScreenWidth = screen_width}) {
    GetServices().PassTime(seconds_later);
    GrowArgs growth{.Tutorials = TarvoShared::TextList{"Script_tutorial_fue_arena2"}};
    growth.Items.emplace();
    growth.Items->Set("item_cur_soft", purse.Pennies);
    growth.Items->Set("item_cur_hard", purse.Amethyst);
    growth.Items->Set("item_cur_pvp", purse.Ribbons);
    growth.Items->Set("item_cur_code_c", purse.Tokens);
    GetServices().Grow(std::move(growth));
    WaitForStart();
    Reach("ui_main_menu/campaign");
    before_ = Purse::Look();
  }

  void Open(std::string_view tab) {
    Click("ui_main_menu/store");
    // The shop may open at `tab`, whose button is then disabled. So another tab is opened first.
    Click("ui_shop/Exchange");
    ClickTab(tab);
  }
  /// Also waits until a person could have noticed the offers, since they ignore earlier clicks.
  void ClickTab(std::string_view tab) {
    Click(tab);
    Pass(REACTION_SECONDS);
  }
  /// Clicks so fast that it counts as a double click.
  void ClickTwice(std::string_view path) {
    const Vector2 place = Reach(path);
    ClickAt(place);
    ClickAt(place);
    Step();
  }
  /// Presses the button, and releases it `seconds` later, before the game notices the new time.
  void ClickSlowly(std::string_view path, double seconds) {
    PressMouse(Reach(path));
    InputEvents::SetMouseButton(0, false);
    Step(seconds);
  }
  /// The money spent since the last call. Negative amounts were gained.
  Purse CountSpent() {
    const Purse now = Purse::Look();
    return std::exchange(before_, now) - now;
  }
  void LookAt(std::string_view station) { Look(station, 1.5); }

 private:
  Purse before_;
};

TEST(Shop, ADoubleClickBuysEachKindOfOfferOnce) {
  Shopper player({.Pennies = 50'000, .Amethyst = 2'000, .Ribbons = 3'000, .Tokens = 12});
  player.Open("Today");
  player.LookAt("today");
  player.ClickTwice("shard_tansy4/PrimaryButton");
  EXPECT_EQ(player.CountSpent(), (Purse{.Ribbons = 250}));
  EXPECT_EQ(Own("shard_tansy"), 10);
  player.WaitToSee("shard_tansy4/Sold");
  player.WaitToSee("+10 × Tansy’s keepsake");
  player.Pass(1);
  player.ClickTwice("ui_template_store_datatapes/PrimaryButton");
  EXPECT_EQ(player.CountSpent(), (Purse{.Pennies = 1000}));
  player.Pass(1);
  // The shelf is empty, and can be refilled for amethyst.
  EXPECT_EQ(player.Read("ui_template_store_datatapes/PrimaryButton"), "20");
  player.ClickTwice("ui_template_store_datatapes/PrimaryButton");
  player.WaitToSee("That was the last. Have more sent for 20 × Amethyst?");
  EXPECT_EQ(player.CountSpent(), Purse()) << "he was still buying for pennies";
  player.ClickTwice("ui_generic_alert/Yes");
  EXPECT_EQ(player.CountSpent(), (Purse{.Amethyst = 20}));

  player.Drag("ui_template_store_datatapes#2", Vector2{-1200, 0});
  player.LookAt("bundles");
  player.ClickTwice("150");
  EXPECT_EQ(player.CountSpent(), (Purse{.Amethyst = 150}));
  EXPECT_GE(Own("shard_marrow"), 30);
  player.LookAt("bundle sold");

  player.Click("Exchange");
  player.LookAt("exchange");
  player.ClickTwice("item_cur_soft0/PrimaryButton");
  EXPECT_EQ(player.CountSpent(), (Purse{.Pennies = -1000, .Amethyst = 15}));
  player.Pass(1);
  player.Click("item_cur_hard4/PrimaryButton");
  EXPECT_EQ(player.CountSpent(), (Purse{.Amethyst = -10, .Ribbons = 120}));
  // The shop only shows the number of the player's ribbons in the prices.
  player.Pass(1);
  EXPECT_EQ(player.Read("item_cur_hard4/PrimaryButton"), "2,630/120");
  player.WaitForBackend();
  player.Restart();
  EXPECT_EQ(player.CountSpent(), Purse());
}

TEST(Shop, OpensCratesOneAfterTheOther) {
  Shopper player({.Pennies = 50'000, .Amethyst = 2'000, .Tokens = 1'212});
  player.Open("Crates");
  player.LookAt("crates");
  player.ClickTwice("crate_iron1/PrimaryButton");
  for (int i = 0; i < 6; i++) {
    player.Look("opening", 0.25);
  }
  player.LookAt("opened");
  EXPECT_EQ(player.CountSpent().Amethyst, 60);
  player.ClickTwice("buyAgain");
  player.LookAt("another");
  EXPECT_EQ(player.CountSpent().Amethyst, 60);
  do {
    EXPECT_EQ(player.Read("buyPack/BtnLabel"), "540");
    player.Pass(Shopper::REACTION_SECONDS);
    player.ClickTwice("buyPack");
    EXPECT_EQ(player.CountSpent().Amethyst, 540);
    player.LookAt("ten more");
    player.Pass(3);
  } while (!player.Sees("Say hello"));
  player.LookAt("a hero");
  const int32_t heroes = PlayerMetaUtils::GetCharacterCount();
  player.ClickTwice("Say hello");
  player.Click("ui_character_info/BtnConfirmTemplate");
  EXPECT_EQ(PlayerMetaUtils::GetCharacterCount(), heroes + 1);
  EXPECT_FALSE(player.Sees("ui_dialog_nav_top")) << "nobody leaves a crate by the bar";
  player.Pass(3);
  player.Press(KeyCode::ESCAPE);
  player.LookAt("he has joined");
  player.ClickTwice("Go on");
  player.WaitToSee("ui_shop");
  player.Pass(Shopper::REACTION_SECONDS);

  player.ClickTwice("crate_iron3/Get it");
  player.LookAt("for tokens");
  EXPECT_FALSE(player.Sees("buyAgain")) << "who would have ten more?";
  player.Click("Go on");
  EXPECT_EQ(player.Read("crate_iron3/CodeCountLabel"), "1,202/10");
  EXPECT_EQ(player.CountSpent().Tokens, 10);

  player.WaitForBackend();
}

TEST(Shop, ClicksThatHurryACrateBuyNoOther) {
  constexpr const char* kCrate = "crate_iron1/PrimaryButton";
  // On a wide screen, the shop has a crate's price where the crate's screen has "Go on".
  for (const auto& [hurried, next] : {std::pair("buyAgain", "buyAgain"), {"Go on", kCrate}}) {
    SCOPED_TRACE(hurried);
    Shopper player({.Amethyst = 2'000}, /*seconds_later=*/0, /*screen_width=*/1600);
    player.Open("Crates");
    player.Click(kCrate);
    const Vector2 place = player.Reach(hurried);
    player.Pass(Shopper::REACTION_SECONDS);
    player.CountSpent();
    player.Click("buyAgain");
    for (int clicks = 0; clicks < 40; clicks++) {
      player.Pass(0.2 - 2 * Shopper::FRAME_SECONDS);
      player.ClickAt(place);
    }
    EXPECT_EQ(player.CountSpent().Amethyst, 60);
    player.Pass(0.5);
    player.Click(next);
    EXPECT_EQ(player.CountSpent().Amethyst, 60) << "a single click buys";
  }
}

TEST(Shop, SellsOneDiscountedCrateADay) {
  Shopper player({.Amethyst = 45});
  player.Open("Crates");
  player.Click("crate_iron4/ItemButton");
  player.LookAt("details");
  EXPECT_EQ(player.Read("ui_shop_crate_info/currencyButton"), "40");
  player.ClickTwice("ui_shop_crate_info/currencyButton");
  EXPECT_EQ(player.CountSpent().Amethyst, 40);
  player.Click("Go on");
  player.Reach("crate_iron1/PrimaryButton");
  EXPECT_FALSE(player.Sees("crate_iron4")) << "the usual price is asked for the usual ones";
  player.WaitForBackend();
}

TEST(Shop, AScriptCanListAndScrollTheOffers) {
  Shopper player({});
  player.Open("Today");
  TestScript script(R"(
shop: GetUIScreenNode
  Screen = ShopScreen
shelf: GetUIListBoxNode
  Screen Elements <- shop.Screen Elements
  List Box ID = GrdStoreCardsListBox
offers: GetListBoxSubScreensNode
  UI List Box <- shelf.UI List Box
each: IterateOverUISubScreens
  Elements <- offers.Child Sub Screens
button: GetUIElementNode
  Screen Elements <- each.Element
  Element ID = buyButton
to_bundle: ListBoxScrollToSpotNode
  List Box <- shelf.UI List Box
  Spot = 3
)");
  player.Pass(1);
  EXPECT_TRUE(script.Fire("each.Trigger").starts_with("each.Out, each.Out, "));
  EXPECT_NE(script.Read("button.UI Element"), "");
  EXPECT_FALSE(player.Sees("bundle_first_week7/PrimaryButton"));
  EXPECT_EQ(script.Fire("to_bundle.Trigger"), "to_bundle.Out");
  player.WaitToSee("bundle_first_week7/PrimaryButton");
}

TEST(Shop, SellsOffersFromTheFrontPage) {
  Shopper player({.Amethyst = 200});
  player.ClickTwice("ui_main_menu/Take it");
  player.WaitToSee("ui_reward_results");
  player.Click("Go on");
  player.WaitToSee("waits/AvailableLabel");
  player.LookAt("front page");
  player.Click("ui_main_menu/The newcomer’s bag");
  player.WaitToSee("ui_shop");
  player.LookAt("newcomer");
  player.CountSpent();  // Resets the count after the crate.
  player.ClickTwice("bundle_first_week7/PrimaryButton");
  EXPECT_EQ(player.CountSpent().Amethyst, 50);
  EXPECT_EQ(Own("shard_tansy"), 10);
}

TEST(Shop, UpdatesTheFrontPageAsTimePasses) {
  constexpr const char* kFreeCrate = "ui_main_menu/Take it";
  Shopper player({});
  player.Reach(kFreeCrate);
  player.Step(kDay / 2);
  player.WaitUntilGone(kFreeCrate);
  player.Step(kDay / 3);
  player.WaitToSee(kFreeCrate);
  player.Reach("ui_main_menu/BUNDLE_REGATTA");
  player.Step(12 * kDay);
  player.WaitUntilGone("ui_main_menu/BUNDLE_REGATTA");
  player.WaitToSee("ui_main_menu/BUNDLE_LANTERNS");
}

TEST(Shop, TheFrontPageRecoversFromAnInvalidOfferAndLogsItOnce) {
  Shopper player({});
  player.Reach("ui_main_menu/BUNDLE_REGATTA");
  ContentDatabase& content = Service::GetContentDatabase();
  const auto set_end = [&](const char* time) {
    SetCell(content, "bundle_regatta", StorePromotionsColumnId::EndTime, std::string(time));
  };
  player.Expect("soon");
  int errors = 0;
  const Subscription log = Console::Subscribe([&](const std::string& line, const auto&, auto) {
    errors += line.find("soon") != std::string::npos;
  });
  set_end("soon");
  player.Pass(4);
  EXPECT_EQ(errors, 1);
  // Also if it is invalid when the page opens.
  player.Click("ui_main_menu/store");
  player.Click("ui_dialog_nav_top/HomeButton");
  player.WaitToSee("ui_main_menu");
  player.Pass(4);
  EXPECT_EQ(errors, 1);
  set_end("2026-06-21T00:00:00.000");
  player.WaitUntilGone("ui_main_menu/BUNDLE_REGATTA");
}

TEST(Shop, OffersToExchangeMoneyIfThePlayerCannotPay) {
  // The first login adds 200 pennies.
  Shopper player({.Pennies = 350, .Amethyst = 4});
  player.Click("ui_main_menu/store");
  player.ClickTab("ui_shop/Exchange");
  player.Click("item_cur_energy3/PrimaryButton");
  player.WaitToSee("Still missing: 50 × Pennies. Pay the rest in amethyst?");
  player.LookAt("pennies missing");
  player.ClickTwice("BtnPrimaryIconTemplate");
  player.WaitUntilGone("ui_generic_alert");
  EXPECT_GT(player.CountSpent().Amethyst, 0);

  player.ClickTab("Crates");
  player.Click("crate_iron1/PrimaryButton");
  player.WaitToSee("Too little amethyst");
  player.LookAt("amethyst missing");
  player.ClickTwice("To the exchange");
  player.WaitToSee("ui_shop/item_cur_soft0");
  player.ClickTab("Crates");
  player.Click("crate_arena2/PrimaryButton");
  player.WaitToSee("Too few ribbons");
  player.Click("OK");
  player.WaitUntilGone("ui_generic_alert");
  player.Click("crate_wood0/PrimaryButton");
  player.Click("BtnPrimaryIconTemplate");
  player.WaitToSee("Too little amethyst");
  player.Click("CloseButton");
  player.WaitUntilGone("ui_generic_alert");
  EXPECT_EQ(player.CountSpent(), Purse());
}

TEST(Shop, HasAPopupForEachCurrency) {
  Shopper player({.Pennies = 5'000, .Amethyst = 300, .Ribbons = 500});
  for (const auto& [counter, name] : {std::pair("HlgTopRightListBox/item_cur_hard", "amethyst"),
                                      std::pair("HlgTopRightListBox/item_cur_energy", "broth")}) {
    player.Click(counter);
    player.WaitToSee("ui_shop_popup");
    player.LookAt(name);
    player.Click("CloseButton");
    player.WaitUntilGone("ui_shop_popup");
  }
  player.Click("HlgTopRightListBox/item_cur_soft");
  player.Pass(Shopper::REACTION_SECONDS);
  player.ClickTwice("ui_shop_popup/item_cur_soft0/PrimaryButton");
  player.WaitUntilGone("ui_shop_popup");
  EXPECT_EQ(player.CountSpent(), (Purse{.Pennies = -1000, .Amethyst = 15}));
}

/// The event data with which the card of this offer starts a purchase.
ShopPurchaseEventData Pick(const char* store, const char* item) {
  ShopPurchaseEventData purchase;
  for (const auto& offer : PlayerMetaUtils::GetStoreItems(store)) {
    if (offer->ItemUid == item) purchase.Set(offer);
  }
  return purchase;
}

TEST(Shop, SellsNothingFromATabWithInvalidSaleDates) {
  Shopper player({.Amethyst = 2'000});
  player.Open("Today");
  ContentDatabase& content = Service::GetContentDatabase();
  const std::string store(GetStoreUid(ShopTabType::Currency));
  const std::vector<std::string> dates(
      content.GetStringArray(store, StoresColumnId::StoreContent).size(), "soon");
  SetCell(content, store, StoresColumnId::SaleStart, dates);
  SetCell(content, store, StoresColumnId::SaleEnd, dates);
  player.Allow("soon");
  player.Click("ui_shop/Exchange");
  player.Pass(1);
  player.TryClick("item_cur_soft0/PrimaryButton");
  player.Pass(1);
  EXPECT_EQ(player.CountSpent(), Purse());
  player.Click("ui_shop/Today");
  player.WaitToSee("shard_tansy4");
}

TEST(Shop, RefusesAnOfferThatHasEnded) {
  Shopper player({.Pennies = 50'000, .Amethyst = 2'000});
  player.Open("Crates");
  player.WaitToSee("crate_iron4/Sale");
  const ShopPurchaseEventData stale = Pick("store_crates", "crate_iron");
  player.Step(13 * kDay);
  player.WaitUntilGone("crate_iron4");
  player.WaitToSee("900");
  player.LookAt("the next sale");
  ShopPurchase::OnPurchase(stale);
  player.WaitToSee("This offer is gone.");
  EXPECT_EQ(player.CountSpent(), Purse());
}

TEST(Shop, SellsNothingElseIfTheStoreIsRefreshedDuringTheClick) {
  using namespace TarvoShared;
  constexpr const char* kStore = "store_featured";
  Shopper player({.Pennies = 50'000});
  player.Open("Today");
  const std::string shown = PlayerMetaUtils::GetStoreItems(kStore).at(0)->ItemUid;
  // The goods are random, and can be the same again.
  PlayerModel later = PlayerMetaUtils::GetPlayer()->Clone();
  int days = 0;
  do {
    days++;
    GetActivityForStore(later, kStore).LastRefreshTime += DateTimeUtils::ONE_DAY_MS;
  } while (LookupStoreItem(later, kStore, "", 0, 0).ItemUid == shown);
  player.ClickSlowly(shown + "0/PrimaryButton", days * kDay);
  EXPECT_EQ(player.CountSpent(), Purse());
  player.WaitToSee("This offer is gone.");
}

TEST(Shop, OpensNoDailyCrateThatExpiresDuringTheClick) {
  Shopper player({});
  player.ClickSlowly("ui_main_menu/Take it", kDay / 2);
  player.Pass(1);
  EXPECT_FALSE(player.Sees("ui_reward_results"));
}

TEST(Shop, UsesTheAccountOfTheLatestLogin) {
  Shopper player({.Pennies = 50'000, .Amethyst = 2'000});
  player.Open("Crates");
  player.Reach("crate_wood0/PrimaryButton");
  // Replaces the account, as a new login does.
  TarvoShared::PlayerModel& account = *PlayerMetaUtils::GetPlayer();
  account = account.Clone();
  account.Inventory->Items.Get("item_cur_soft")->Quantity = 0;
  player.Click("crate_wood0/PrimaryButton");
  player.WaitToSee("Too few pennies");
}

TEST(Shop, HasOffersAndSalesInAnyYear) {
  for (const double years : {0.4, 15.0}) {
    Shopper player({.Pennies = 50'000, .Amethyst = 2'000}, years * 365 * kDay);
    player.Open("Crates");
    player.WaitToSee("ui_shop/Sale");
    player.Click("Today");
    player.Pass(1);
    EXPECT_FALSE(PlayerMetaUtils::GetAvailableStoreBundles("store_featured").empty());
  }
}

TEST(Shop, GivesTheMoneyBackIfTheBackendRefuses) {
  Shopper player({.Pennies = 50'000, .Amethyst = 2'000});
  player.Open("Crates");
  player.GetServices().FailWithStatus(
      "player.store.purchaseItem", static_cast<int32_t>(TarvoShared::GameStatus::NotEnoughStock));
  player.Allow("");
  player.Click("crate_wood0/PrimaryButton");
  player.WaitToSee("Something went wrong");
  player.LookAt("refused");
  player.Click("Try again");
  player.WaitForStart();
  EXPECT_EQ(player.CountSpent(), Purse());
}

TEST(ScreenEffects, AreHiddenBehindPopupsAndWhileTheirElementIsHidden) {
  Shopper player({});
  ScreenManager& screens = Service::GetScreenManager();
  const Ref<IScreen> hub = screens.GetScreenInFront(/*ignore_always_in_front=*/true);
  IElement& place = screens.GetElementFactory().CreateElementSlowly(hub->GetRoot()->GetChild(0));
  UIVfxManager& effects = *GameService::Get().UIVfxManager;
  std::vector<Ref<UIVfxElement>> loaded;
  const auto note = [&](UIVfxElement& effect) { loaded.emplace_back(&effect); };
  effects.AddVfxElement(*hub, "vfx_ui_crate_wood", place, {.OnLoaded = note});
  effects.AddVfxElementToUiElement(*hub, "vfx_ui_crate_wood", place,
                                   {.AutoPlay = false, .OnLoaded = note});
  player.WaitFor("both effects", [&] { return loaded.size() == 2; });
  const auto describe = [&] {
    std::string text;
    for (const Ref<UIVfxElement>& effect : loaded) {
      const Ref<SceneObject> object = effect ? effect->GetVfxSceneObject() : nullptr;
      text += !object ? '-' : object->IsActive() ? 'x' : 'o';
    }
    return text;
  };
  EXPECT_EQ(describe(), "xo") << "one was to wait";
  loaded[1]->ToggleVisibility(true);
  SendClientEvent(EventId::HardCurrencyButtonClicked);
  player.WaitToSee("ui_shop_popup");
  EXPECT_EQ(describe(), "oo");
  player.Click("CloseButton");
  player.WaitUntilGone("ui_shop_popup");
  EXPECT_EQ(describe(), "xx");
  for (const bool is_shown : {false, true}) {
    place.SetVisible(is_shown);
    player.Step();
    EXPECT_EQ(loaded[0]->GetVfxSceneObject()->IsActiveInHierarchy(), is_shown);
  }
  effects.RemoveVfxOnElement(*hub, place);
  EXPECT_TRUE(effects.HasVfxOnElement(*hub, place));
  EXPECT_EQ(describe(), "-x");
  effects.RemoveAllVfx(*hub);
  EXPECT_EQ(describe(), "--");
}

TEST(Shop, ShowsAHeroOnlyAfterHisPictureHasLoaded) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  player.Click("ui_main_menu/store");
  std::optional<Sight::Thing> hero;
  player.WaitFor("the hero of a bundle", [&] {
    hero = Sight().Find("ui_shop/CharacterCharFullCharFullImage");
    return hero.has_value();
  });
  EXPECT_TRUE(hero->Object->Get<Image>()->GetSprite());
}

}  // namespace
}  // namespace Vantor
