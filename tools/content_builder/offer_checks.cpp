#include "offer_checks.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "content/schema/characters_sheets.h"
#include "content/schema/device_sheets.h"
#include "content/schema/economy_sheets.h"
#include "content/schema/live_sheets.h"
#include "content/schema/missions_sheets.h"
#include "platform/math/numbers.h"
#include "platform/text/format.h"
#include "player_model/context/game_constants.h"
#include "player_model/rules/currency_utils.h"
#include "player_model/rules/store_activity.h"

namespace Vantor {

namespace {

using Texts = std::vector<std::string>;
using Amounts = std::vector<int32_t>;
using Pellix::Format;
using Stores = StoresColumnId;
namespace Keys = TarvoShared::GameConstants;

/// One offer of a store, from the store's lists.
struct Offer {
  std::string Place;
  std::string Goods;
  int64_t Quantity = 0;
  std::string Currency;
  int32_t Price = 0;
  int32_t SalePrice = 0;
  int32_t PackQuantity = 0;
  int32_t PackPrice = 0;
  int32_t Stock = 0;
  int32_t RestockPrice = -1;
  /// How often a bundle can be bought; 0 for any number.
  int32_t PurchaseLimit = 0;
};

/// A deal that can be repeated without limit.
struct Exchange {
  std::string Place;
  std::string Goods;
  double Quantity = 0;
  std::string Currency;
  double Price = 0;
  // Additional price, which may be in another currency.
  std::string OtherCurrency = {};
  double OtherPrice = 0;
};

/// The value of an item in the currency under examination.
struct Worth {
  double Amount = 0;
  /// The currency that most of the value comes from.
  std::string Brings = {};
  /// Only in `Worths`: the most profitable deal that the currency pays for. Null if none brings
  /// anything, and for the currency under examination.
  const Exchange* By = nullptr;
};
/// The worth of one unit of each currency.
using Worths = std::map<std::string, Worth, std::less<>>;

/// All offers, and all exchanges that can be repeated without limit.
class Market {
 public:
  explicit Market(const LayeredPatch& patch)
      : patch_(patch),
        crate_type_(GetText(Keys::ITEM_TYPE_CHEST)),
        amethyst_(GetText(Keys::HARD_CURRENCY)) {
    for (const std::string& store : patch_.GetUids(SheetId::Stores)) AddOffers(store);
    for (const Offer& offer : offers_) AddExchanges(offer);
    AddConversions();
    AddVictories();
    const std::set<std::string> seasons = patch_.GetUids(SheetId::LootListGroups);
    for (const std::string& list : patch_.GetUids(SheetId::LootLists)) {
      for (const std::string& season : seasons) {
        if (list.starts_with(season + "-")) {
          variants_[list.substr(season.size() + 1)].push_back(list);
        }
      }
    }
  }

  const std::vector<Offer>& GetOffers() const { return offers_; }
  const std::vector<Exchange>& GetExchanges() const { return exchanges_; }
  /// Conversions that give something for nothing.
  const std::vector<Exchange>& GetGifts() const { return gifts_; }
  const std::string& GetAmethyst() const { return amethyst_; }
  bool IsBundle(std::string_view goods) const {
    return !patch_.Get(goods, StoreBundlesColumnId::Items).empty();
  }
  /// The price of restocking the offer after very many restocks.
  int32_t GetLastingRestockPrice(const Offer& offer) const {
    return TarvoShared::GetRestockCost(offer.RestockPrice, std::numeric_limits<int32_t>::max(),
                                       GetNumber(Keys::STORE_RESTOCK_SCALING_FACTOR),
                                       GetNumber(Keys::STORE_RESTOCK_MAXIMUM_COST));
  }

  Worths FindWorths(const std::string& currency) const {
    Worths worths = {{currency, {1, currency}}};
    // Each round finds longer chains of deals.
    for (size_t round = 0; round < exchanges_.size(); round++) {
      for (const Exchange& exchange : exchanges_) {
        if (exchange.Currency == currency) continue;
        Worth found = GetWorth(exchange, worths);
        found.Amount /= exchange.Price;
        found.By = &exchange;
        Worth& worth = worths[exchange.Currency];
        if (found.Amount > worth.Amount) worth = found;
      }
    }
    return worths;
  }

  Worth GetWorth(const Exchange& exchange, const Worths& worths) const {
    Worth worth = GetWorth(exchange.Goods, worths, 0);
    worth.Amount *= exchange.Quantity;
    const auto other = worths.find(exchange.OtherCurrency);
    if (other != worths.end()) worth.Amount -= exchange.OtherPrice * other->second.Amount;
    return worth;
  }

 private:
  std::string GetText(const TarvoShared::Constant<std::string_view>& constant) const {
    return patch_.Get(constant.Key, GameConstantsColumnId::Value);
  }
  int32_t GetNumber(const TarvoShared::Constant<int32_t>& constant) const {
    int32_t value = 0;
    Pellix::Numbers::ParseInt32(patch_.Get(constant.Key, GameConstantsColumnId::Value), value);
    return value;
  }

  void AddOffers(const std::string& store) {
    const auto goods = patch_.Get<Texts>(store, Stores::StoreContent);
    if (goods.empty()) return;
    const SheetBuilder& source = *patch_.Find(store, Stores::StoreContent);
    const auto get = [&](Pellix::Column column, auto list, auto missing) {
      list = patch_.Get<decltype(list)>(store, column);
      list.resize(goods.size(), missing);
      return list;
    };
    const Texts currencies = get(Stores::StoreCurrency, Texts(), "");
    const Amounts quantities = get(Stores::StoreQuantity, Amounts(), 0);
    const Amounts prices = get(Stores::StorePrice, Amounts(), 0);
    const Amounts sale_prices = get(Stores::SalePrice, Amounts(), 0);
    const Amounts pack_quantities = get(Stores::StorePackQuantity, Amounts(), 0);
    const Amounts pack_prices = get(Stores::StorePackPrice, Amounts(), 0);
    const Amounts stocks = get(Stores::StoreStock, Amounts(), 0);
    const Amounts restock_prices = get(Stores::RestockPrice, Amounts(), 0);
    for (size_t i = 0; i < goods.size(); i++) {
      offers_.push_back(
          {.Place = source.GetPlace(store, Stores::StoreContent, i),
           .Goods = goods[i],
           // A single crate is opened, whatever the quantity says.
           .Quantity = IsCrate(goods[i]) ? 1 : quantities[i],
           .Currency = currencies[i],
           .Price = prices[i],
           .SalePrice = sale_prices[i],
           .PackQuantity = pack_quantities[i],
           .PackPrice = pack_prices[i],
           .Stock = stocks[i],
           .RestockPrice = restock_prices[i],
           .PurchaseLimit = patch_.Get<int32_t>(goods[i], StoreBundlesColumnId::PurchaseLimit)});
    }
  }

  void AddExchanges(const Offer& offer) {
    if (offer.PurchaseLimit > 0) return;
    if (offer.Stock > 0) return AddRefill(offer);
    for (const auto& [count, price] : {std::pair(1, offer.Price), std::pair(1, offer.SalePrice),
                                       std::pair(offer.PackQuantity, offer.PackPrice)}) {
      Add({.Place = offer.Place,
           .Goods = offer.Goods,
           .Quantity = static_cast<double>(count * offer.Quantity),
           .Currency = offer.Currency,
           .Price = static_cast<double>(price)});
    }
  }

  /// Restocking an offer includes one purchase; further purchases have the usual price.
  void AddRefill(const Offer& offer) {
    if (offer.RestockPrice < 0 || IsBundle(offer.Goods)) return;
    Add({.Place = offer.Place,
         .Goods = offer.Goods,
         .Quantity = static_cast<double>(offer.Stock * offer.Quantity),
         .Currency = amethyst_,
         .Price = static_cast<double>(GetLastingRestockPrice(offer)),
         .OtherCurrency = offer.Currency,
         .OtherPrice = (offer.Stock - 1.0) * offer.Price});
  }

  /// Players can buy any amount of pennies or energy for amethyst, whenever they lack some.
  void AddConversions() {
    const int32_t expo = GetNumber(Keys::SOFT_TO_PREMIUM_CURRENCY_EXPO);
    const int32_t mult = GetNumber(Keys::SOFT_TO_PREMIUM_CURRENCY_MULT);
    const int32_t div = GetNumber(Keys::SOFT_TO_PREMIUM_CURRENCY_DIV);
    // The price is a power of the amount, so pennies are cheapest in a purchase for one amethyst or
    // in the largest possible one.
    const double first = std::pow(static_cast<double>(div) / std::max(mult, 1),
                                  static_cast<double>(div) / std::max(expo, 1));
    constexpr int32_t kMost = std::numeric_limits<int32_t>::max();
    const int32_t cost =
        TarvoShared::CurrencyUtils::GetHardCurrencyCostForSoftCurrency(kMost, expo, mult, div);
    const std::string pennies = GetText(Keys::SOFT_CURRENCY);
    AddConversion(Keys::SOFT_TO_PREMIUM_CURRENCY_MULT, pennies, std::min<double>(first, kMost), 1);
    AddConversion(Keys::SOFT_TO_PREMIUM_CURRENCY_MULT, pennies, kMost, cost);
    AddConversion(Keys::HEAL_HARD_COST, GetText(Keys::ENERGY_CURRENCY), 1,
                  GetNumber(Keys::HEAL_HARD_COST));
  }

  /// A healed hero earns the reward of a mission again. Healing costs up to the hero's level in
  /// energy. Missions raise the level, so in the long run the price is the highest level.
  void AddVictories() {
    int32_t price = 0;
    for (const std::string& level : patch_.GetUids(SheetId::CharacterLevelTable)) {
      price = std::max(price, patch_.Get<int32_t>(level, CharacterLevelTableColumnId::Level));
    }
    for (const std::string& mission : patch_.GetUids(SheetId::StoryMissions)) {
      const SheetBuilder* source = patch_.Find(mission, StoryMissionsColumnId::Rewards);
      if (!source) continue;
      Add({.Place = source->GetPlace(mission, StoryMissionsColumnId::Rewards, 0),
           .Goods = patch_.Get(mission, StoryMissionsColumnId::Rewards),
           .Quantity = static_cast<double>(
               patch_.Get<int32_t>(mission, StoryMissionsColumnId::RewardQuantity)),
           .Currency = GetText(Keys::ENERGY_CURRENCY),
           .Price = static_cast<double>(price)});
    }
  }

  void AddConversion(const TarvoShared::Constant<int32_t>& constant, const std::string& goods,
                     double quantity, double price) {
    const SheetBuilder* source = patch_.Find(constant.Key, GameConstantsColumnId::Value);
    if (!source) return;
    Exchange exchange = {.Place = source->GetPlace(constant.Key, SheetId::GameConstants),
                         .Goods = goods,
                         .Quantity = quantity,
                         .Currency = amethyst_,
                         .Price = price};
    if (price <= 0) gifts_.push_back(exchange);
    Add(std::move(exchange));
  }

  void Add(Exchange exchange) {
    if (exchange.Price > 0 && exchange.Quantity > 0) exchanges_.push_back(std::move(exchange));
  }

  bool IsCrate(std::string_view item) const {
    return !crate_type_.empty() && patch_.Get(item, InventoryItemsColumnId::Type) == crate_type_;
  }

  /// Assumes the best possible loot: a modified game can compute each second's loot, and wait for
  /// the best.
  Worth GetWorth(const std::string& uid, const Worths& worths, int depth) const {
    constexpr int kMaxDepth = 12;  // Lists of different seasons may contain each other.
    if (depth > kMaxDepth) return {};
    const std::string contents = patch_.Get(
        uid, IsCrate(uid) ? InventoryItemsColumnId::ItemRefUid : StoreBundlesColumnId::Items);
    if (!contents.empty()) return GetWorth(contents, worths, depth + 1);
    const auto known = worths.find(uid);
    Worth worth = known == worths.end() ? Worth() : Worth{known->second.Amount, uid};
    double best = worth.Amount;
    for (const Worth& entry : GetEntries(uid, ItemContainersColumnId::Items,
                                         ItemContainersColumnId::ItemQuantity, worths, depth)) {
      worth.Amount += entry.Amount;
      if (entry.Amount <= best) continue;
      best = entry.Amount;
      worth.Brings = entry.Brings;
    }
    Texts lists = {uid};
    if (const auto found = variants_.find(uid); found != variants_.end()) {
      lists.insert(lists.end(), found->second.begin(), found->second.end());
    }
    for (const std::string& list : lists) {
      for (const Worth& entry :
           GetEntries(list, LootListsColumnId::Item, LootListsColumnId::Quantity, worths, depth)) {
        if (entry.Amount > worth.Amount) worth = entry;
      }
    }
    return worth;
  }

  std::vector<Worth> GetEntries(const std::string& uid, Pellix::Column items,
                                Pellix::Column quantities, const Worths& worths, int depth) const {
    const auto uids = patch_.Get<Texts>(uid, items);
    const auto counts = patch_.Get<Amounts>(uid, quantities);
    std::vector<Worth> entries;
    for (size_t i = 0; i < std::min(uids.size(), counts.size()); i++) {
      entries.push_back(GetWorth(uids[i], worths, depth + 1));
      entries.back().Amount *= counts[i];
    }
    return entries;
  }

  const LayeredPatch& patch_;
  const std::string crate_type_;
  const std::string amethyst_;
  std::vector<Offer> offers_;
  std::vector<Exchange> exchanges_;
  std::vector<Exchange> gifts_;
  /// The seasonal variants of each loot list.
  std::map<std::string, Texts, std::less<>> variants_;
};

/// Describes the deals after `first`, up to the one that brings the currency under examination.
std::string DescribeWay(const Worth& first, const Worths& worths) {
  std::string way;
  std::set<std::string> passed;  // To stop at a cycle of deals.
  for (std::string held = first.Brings; passed.insert(held).second;) {
    const auto next = worths.find(held);
    if (next == worths.end() || !next->second.By) break;
    way += Format(", then {0} for {1}", next->second.By->Goods, held);
    held = next->second.Brings;
  }
  return way;
}

void CheckStock(const Offer& offer, const Market& market, Problems& problems) {
  const auto report = [&](const std::string& what) {
    problems.Add(offer.Place, offer.Goods + what);
  };
  if (offer.PurchaseLimit > 0) {
    // The account limits purchases by StoreStock, the backend also by PurchaseLimit.
    if (offer.Stock == offer.PurchaseLimit) return;
    return report(Format(" needs its PurchaseLimit, {0}, as StoreStock", offer.PurchaseLimit));
  }
  if (offer.Stock <= 0) {
    if (offer.Price <= 0) report(" never runs out, and costs nothing");
  } else if (!market.IsBundle(offer.Goods) && offer.RestockPrice >= 0) {
    if (market.GetLastingRestockPrice(offer) <= 0) {
      report(" can be filled up for nothing; a RestockPrice of -1 leaves it empty");
    } else if (offer.Currency == market.GetAmethyst() && offer.RestockPrice < offer.Price) {
      report(
          Format(" costs {0}, but only {1} once it is sold out", offer.Price, offer.RestockPrice));
    }
  }
}

}  // namespace

void CheckOffers(const LayeredPatch& patch, Problems& problems) {
  const Market market(patch);
  for (const Offer& offer : market.GetOffers()) CheckStock(offer, market, problems);
  for (const Exchange& gift : market.GetGifts()) {
    problems.Add(gift.Place, gift.Goods + " never runs out, and costs nothing");
  }
  std::map<std::string, Worths> worths;
  // Reports each exchange of a profitable chain, since any of them could be too cheap.
  for (const Exchange& exchange : market.GetExchanges()) {
    const auto [known, is_new] = worths.try_emplace(exchange.Currency);
    if (is_new) known->second = market.FindWorths(exchange.Currency);
    const Worth worth = market.GetWorth(exchange, known->second);
    constexpr double kRounding = 1e-6;
    if (worth.Amount <= exchange.Price * (1 + kRounding)) continue;
    problems.Add(exchange.Place, Format("{0} never runs out, and can bring {1:F2} {2} for {3}{4}",
                                        exchange.Goods, worth.Amount, exchange.Currency,
                                        exchange.Price, DescribeWay(worth, known->second)));
  }
}

}  // namespace Vantor
