/*
 * Takes a purchase from the click to the goods. OnPurchase checks the offer, asks first if it must
 * be restocked, and leaves the payment to NotEnoughCurrencyPopupScreen, which gets Buy as the
 * action to run. Buy checks again, makes the purchase in the player's data, logs it, and either
 * opens a crate or shows a message. The steps may be separated by popups, so callbacks carry their
 * own copy of the purchase event, and the stock is never assumed to be unchanged.
 */
#include "screens/shop/shop_purchase.h"

#include <algorithm>
#include <memory>
#include <string_view>
#include <utility>

#include "analytics/analytics.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "core/collections/tuples.h"
#include "game/event_observers.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/rules/currency_utils.h"
#include "player_model/rules/purchase_rules.h"
#include "player_model/rules/store_refresh.h"
#include "screens/base/choice_popups.h"
#include "screens/base/flyover_text_screen.h"
#include "screens/shop/not_enough_currency_popup.h"
#include "ui/widgets/store_utils.h"

namespace Vantor::ShopPurchase {

namespace {

using TarvoShared::CurrencyType;
using TarvoShared::StoreBundle;
using TarvoShared::StoreItem;
using TarvoShared::StorePurchasable;
namespace CurrencyUtils = TarvoShared::CurrencyUtils;

/// Logs the player's spending for statistics: by the offer's own price, even if it was restocked.
void LogSpending(const ShopPurchaseEventData& purchase) {
  // Maps the currencies to their statistics. An offer in a currency that isn't listed, such as a
  // code currency, logs nothing.
  constexpr std::pair<CurrencyType, KpiId> kRecords[] = {
      {CurrencyType::SoftCurrency, KpiId::EventCountCreditsUsedLogObject},
      {CurrencyType::ArenaCurrency, KpiId::EventCountMedalsUsedLogObject},
      {CurrencyType::EnergyCurrency, KpiId::EventCountVitagelUsedLogObject},
      {CurrencyType::HardCurrency, KpiId::EventCountCrystalsUsedLogObject}};
  const StorePurchasable& offer = *purchase.ShopItem;
  const auto* item = dynamic_cast<const StoreItem*>(&offer);
  for (const auto& [currency, record] : kRecords) {
    if (offer.Currency != CurrencyUtils::GetUid(currency)) continue;
    // Only a StoreItem has its pack price read, so bundles are logged by their price even if the
    // pack flag is set.
    Analytics::LogKpi(record, item && purchase.IsPackPurchase ? item->PackPrice : offer.Price);
  }
}

// Hands the loot to whatever shows the opening of the chest. It must run after Buy has filled
// LootGained, which is copied into the event here.
void OpenCrate(const ShopPurchaseEventData& purchase) {
  // An item paid for with codes isn't offered again: PurchasableItem stays null, while
  // PurchasedItem still tells what was bought.
  const bool can_be_bought_again =
      CurrencyUtils::GetType(purchase.ShopItem->Currency) != CurrencyType::CodeCurrency;
  ChestRedeemEventInfo info;
  info.PurchasedItem = purchase.ShopItem;
  info.PurchasableItem = can_be_bought_again ? purchase.ShopItem : nullptr;
  info.Loot = purchase.LootGained;
  info.IsInStock = StoreUtils::IsItemInStock(info.PurchasableItem.get());
  info.IsPackInStock = StoreUtils::IsItemInStock(info.PurchasableItem.get(), /*check_pack=*/true);
  // Buying again starts from OnPurchase and not from Buy, so the offer, its stock and the price
  // are all checked anew.
  info.OnBuyAgain = OnPurchase;
  info.IsBuyingAgain = purchase.IsBuyingAgain;
  SendClientEvent(EventId::ChestRedeemStarted, info);
}

/// Whether the shop still has the offer, on the terms that the player has seen.
bool IsOffered(const ShopPurchaseEventData& purchase) {
  const StorePurchasable& wanted = *purchase.ShopItem;
  const auto is_wanted = [&](const auto& offer) { return StoreUtils::IsSameOffer(*offer, wanted); };
  const bool is_in_stock = StoreUtils::IsItemInStock(&wanted, purchase.IsPackPurchase);
  if (dynamic_cast<const StoreBundle*>(&wanted)) {
    // Bundles have no restocking, so they simply have to be in stock and still be listed in their
    // store.
    return is_in_stock &&
           std::ranges::any_of(PlayerMetaUtils::GetAvailableStoreBundles(wanted.StoreUid),
                               is_wanted);
  }
  // An offer that was sold out or restocked meanwhile has another price.
  return is_in_stock != purchase.IsRestockPurchase &&
         std::ranges::any_of(PlayerMetaUtils::GetStoreItems(wanted.StoreUid), is_wanted);
}

// The common exit for offers that fail a check or whose purchase is refused. It also runs the
// cancel callback, if there is one, so that the caller learns that nothing was bought.
void TellThatItIsGone(const ShopPurchaseEventData& purchase) {
  FlyoverTextScreen::ShowMessage(Service::GetLang().Get(StringId::STORE_OFFER_GONE));
  if (purchase.NotEnoughCancelCallback) purchase.NotEnoughCancelCallback();
}

/// Called once the player has the money.
void Buy(ShopPurchaseEventData purchase) {
  // Otherwise the purchase would refresh the store after the check, and sell another offer.
  PlayerMetaUtils::UpdateTime();
  if (TarvoShared::IsAnyStoreRefreshDue(*PlayerMetaUtils::GetPlayer())) {
    // This can replace the offers of the store, so it has to come before the check below.
    PlayerMetaUtils::UpdateStoreAutoRefresh(purchase.ShopItem->StoreUid, /*is_seen=*/true);
  }
  // Checked again, since the player may have been asked for amethyst meanwhile.
  if (!IsOffered(purchase)) return TellThatItIsGone(purchase);
  const std::shared_ptr<const StorePurchasable> offer = purchase.ShopItem;
  const auto* item = dynamic_cast<const StoreItem*>(offer.get());
  // A bundle has no `item`, so it takes the message path even if it contains chests.
  const bool is_crate = item && TarvoShared::RewardUtils::IsChestItem(item->ItemUid);
  if (is_crate) Analytics::BeginRegion(ProfilerRegionId::ShopItemPurchaseLoad);
  // Items and bundles are both found by store, uid and index. Items also pass the quantity and
  // whether the whole pack is bought.
  const std::optional<PlayerMetaUtils::Rewards> rewards =
      item ? PlayerMetaUtils::StorePurchaseItem(offer->StoreUid, offer->ItemUid, offer->Quantity,
                                                offer->StoreIndex, purchase.IsPackPurchase)
           : PlayerMetaUtils::StorePurchaseBundle(offer->StoreUid, offer->ItemUid,
                                                  offer->StoreIndex);
  // An empty result means that the purchase didn't happen. Leaving here keeps the refused purchase
  // out of the statistics and sends no event.
  if (!rewards) return TellThatItIsGone(purchase);
  LogSpending(purchase);
  // Loot that the event already carried would otherwise be shown along with the new rewards.
  purchase.LootGained.clear();
  for (const TarvoShared::Loot& reward : *rewards) {
    purchase.LootGained.push_back(std::make_shared<TarvoShared::Loot>(reward));
  }
  if (is_crate) {
    OpenCrate(purchase);
  } else {
    // Names what was bought, since the shelf may look the same as before.
    const Lang& lang = Service::GetLang();
    std::string goods = StoreUtils::GetItemName(*offer);
    if (item) {
      // The quantity is put in front even if it is 1, unlike in the captions of the cards. Bundles
      // keep their bare name.
      goods = lang.Get(StringId::QUANTITY_FORMAT, lang.InjectNumericCommas(item->Quantity), goods);
    }
    FlyoverTextScreen::ShowMessage(lang.Get(StringId::ADD_QUANTITY_FORMAT, goods));
  }
  // Sent for crates too, and only after the purchase has succeeded. An open ShopTab reacts to it
  // by updating its cards and ignoring clicks for a moment.
  SendClientEvent(EventId::ShopItemPurchased, purchase);
}

void Pay(const ShopPurchaseEventData& purchase) {
  // The price is asked for now and not taken from the card, so it follows the offer's current
  // state and whether the whole pack is wanted.
  const TarvoShared::OfferPrice price =
      PlayerMetaUtils::GetOfferPrice(*purchase.ShopItem, purchase.IsPackPurchase);
  NotEnoughCurrencyPopupScreen::PayOrConvert(
      {.Currency = price.Currency,
       .Amount = price.Amount,
       // A copy, since the card may be destroyed before the player has the money.
       .Act = [purchase] { Buy(purchase); },
       .OnGoToStore = purchase.NotEnoughGoToStoreCallback,
       .OnCancelled = purchase.NotEnoughCancelCallback,
       .ReferenceUid = purchase.ShopItem->ItemUid});
}

/// Asks first, since the same button may just have sold the last piece for less.
void AskToRestock(const ShopPurchaseEventData& purchase) {
  const Lang& lang = Service::GetLang();
  const TarvoShared::OfferPrice price = PlayerMetaUtils::GetOfferPrice(*purchase.ShopItem);
  YesNoPopupScreen::ShowYesNoPopup(
      StoreUtils::GetItemName(*purchase.ShopItem),
      lang.Get(StringId::STORE_RESTOCK_QUESTION, lang.InjectNumericCommas(price.Amount),
               lang.Get(price.Currency)),
      [purchase](bool is_yes) {
        if (is_yes) return Pay(purchase);
        // Declining counts as a purchase that didn't happen, so the caller is told just as when
        // the offer is gone.
        if (purchase.NotEnoughCancelCallback) purchase.NotEnoughCancelCallback();
      },
      YesNoPopupScreen::Harmless::No);
}

}  // namespace

void OnPurchase(const ShopPurchaseEventData& purchase) {
  if (!purchase.ShopItem) return;
  // Stock and offers depend on the time, so the time is brought up to date before they are
  // checked.
  PlayerMetaUtils::UpdateTime();
  if (!IsOffered(purchase)) return TellThatItIsGone(purchase);
  // Reports the click by kind: bundles in one event and single items in another. Items paid for
  // with codes send neither.
  if (const auto* bundle = dynamic_cast<const StoreBundle*>(purchase.ShopItem.get())) {
    SendClientEvent(EventId::ShopItemPurchaseBundleButtonClicked, Boxed(*bundle));
  } else if (CurrencyUtils::GetType(purchase.ShopItem->Currency) != CurrencyType::CodeCurrency) {
    SendClientEvent(EventId::ShopItemPurchaseSingleButtonClicked,
                    Boxed(dynamic_cast<const StoreItem&>(*purchase.ShopItem)));
  }
  // Both ways lead through Pay to Buy. The question about restocking only comes in between.
  purchase.IsRestockPurchase ? AskToRestock(purchase) : Pay(purchase);
}

}  // namespace Vantor::ShopPurchase
