#include "offer_checks.h"

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "content/schema/device_sheets.h"
#include "content/schema/economy_sheets.h"
#include "content/schema/live_sheets.h"
#include "platform/text/format.h"

namespace Vantor {

namespace {

using Texts = std::vector<std::string>;
using Numbers = std::vector<int32_t>;

struct Offer {
  std::string Store;
  size_t Index = 0;
  std::string Goods;
  int64_t Quantity = 0;
  std::string Currency;
  int32_t Price = 0;
};

/// What one of each item can become, in the one that counts.
using Worths = std::map<std::string, double, std::less<>>;

/// All offers that never run out, and what is in them.
class Market {
 public:
  explicit Market(const LayeredPatch& patch)
      : patch_(patch), crate_type_(patch.Get("ITEM_TYPE_CHEST", GameConstantsColumnId::Value)) {
    for (const std::string& store : patch.Top.GetUids(SheetId::Stores)) AddOffers(store);
    const std::vector<std::string> seasons = patch.Top.GetUids(SheetId::LootListGroups);
    for (const std::string& list : patch.Top.GetUids(SheetId::LootLists)) {
      for (const std::string& season : seasons) {
        if (list.starts_with(season + "-")) {
          variants_[list.substr(season.size() + 1)].push_back(list);
        }
      }
    }
  }

  const std::vector<Offer>& GetOffers() const { return offers_; }

  Worths FindWorths(const std::string& currency) const {
    Worths worths = {{currency, 1}};
    // Each round finds the ways that are one purchase longer.
    for (size_t round = 0; round < offers_.size(); round++) {
      for (const Offer& offer : offers_) {
        if (offer.Currency == currency) continue;
        double& worth = worths[offer.Currency];
        worth = std::max(worth, GetWorth(offer, worths) / offer.Price);
      }
    }
    return worths;
  }

  double GetWorth(const Offer& offer, const Worths& worths) const {
    return static_cast<double>(offer.Quantity) * GetWorth(offer.Goods, worths, 0);
  }

 private:
  void AddOffers(const std::string& store) {
    const auto goods = patch_.Get<Texts>(store, StoresColumnId::StoreContent);
    const auto get = [&](Pellix::Column column, auto list) {
      list = patch_.Get<decltype(list)>(store, column);
      list.resize(goods.size());
      return list;
    };
    const Texts currencies = get(StoresColumnId::StoreCurrency, Texts());
    const Numbers quantities = get(StoresColumnId::StoreQuantity, Numbers());
    const Numbers stocks = get(StoresColumnId::StoreStock, Numbers());
    const Numbers prices = get(StoresColumnId::StorePrice, Numbers());
    const Numbers sale_prices = get(StoresColumnId::SalePrice, Numbers());
    const Numbers pack_prices = get(StoresColumnId::StorePackPrice, Numbers());
    const Numbers pack_quantities = get(StoresColumnId::StorePackQuantity, Numbers());
    for (size_t i = 0; i < goods.size(); i++) {
      const bool is_limited =
          stocks[i] > 0 || patch_.Get<int32_t>(goods[i], StoreBundlesColumnId::PurchaseLimit) > 0;
      if (is_limited) continue;
      // Of crates one is opened, whatever the quantity says.
      const int32_t quantity = IsCrate(goods[i]) ? 1 : quantities[i];
      for (const auto& [count, price] : {std::pair(1, prices[i]), std::pair(1, sale_prices[i]),
                                         std::pair(pack_quantities[i], pack_prices[i])}) {
        if (price <= 0) continue;
        offers_.push_back({store, i, goods[i], int64_t{count} * quantity, currencies[i], price});
      }
    }
  }

  bool IsCrate(std::string_view item) const {
    return !crate_type_.empty() && patch_.Get(item, InventoryItemsColumnId::Type) == crate_type_;
  }

  /// By the luckiest draw: a game knows what each second brings, and a player who has changed his
  /// own waits for the best.
  double GetWorth(const std::string& uid, const Worths& worths, int depth) const {
    constexpr int kMaxDepth = 12;  // There may be a circle, which others report.
    if (depth > kMaxDepth) return 0;
    const std::string contents = patch_.Get(
        uid, IsCrate(uid) ? InventoryItemsColumnId::ItemRefUid : StoreBundlesColumnId::Items);
    if (!contents.empty()) return GetWorth(contents, worths, depth + 1);
    const auto known = worths.find(uid);
    double worth = known == worths.end() ? 0 : known->second;
    for (const double entry : GetEntries(uid, ItemContainersColumnId::Items,
                                         ItemContainersColumnId::ItemQuantity, worths, depth)) {
      worth += entry;
    }
    Texts lists = {uid};
    if (const auto found = variants_.find(uid); found != variants_.end()) {
      lists.insert(lists.end(), found->second.begin(), found->second.end());
    }
    for (const std::string& list : lists) {
      for (const double entry :
           GetEntries(list, LootListsColumnId::Item, LootListsColumnId::Quantity, worths, depth)) {
        worth = std::max(worth, entry);
      }
    }
    return worth;
  }

  std::vector<double> GetEntries(const std::string& uid, Pellix::Column items,
                                 Pellix::Column quantities, const Worths& worths, int depth) const {
    const auto uids = patch_.Get<Texts>(uid, items);
    const auto counts = patch_.Get<Numbers>(uid, quantities);
    std::vector<double> entries;
    for (size_t i = 0; i < std::min(uids.size(), counts.size()); i++) {
      entries.push_back(counts[i] * GetWorth(uids[i], worths, depth + 1));
    }
    return entries;
  }

  const LayeredPatch& patch_;
  const std::string crate_type_;
  std::vector<Offer> offers_;
  /// Of loot lists, by season.
  std::map<std::string, Texts, std::less<>> variants_;
};

}  // namespace

void CheckOffers(const LayeredPatch& patch, Problems& problems) {
  const Market market(patch);
  // If it takes several to gain something, each of them could be the one that is too cheap.
  for (const Offer& offer : market.GetOffers()) {
    const double worth = market.GetWorth(offer, market.FindWorths(offer.Currency));
    constexpr double kRounding = 1e-6;
    if (worth <= offer.Price * (1 + kRounding)) continue;
    problems.Add(patch.Top.GetPlace(offer.Store, StoresColumnId::StoreContent, offer.Index),
                 Pellix::Format("{0} never runs out, and can bring {1:F2} {2} for {3}", offer.Goods,
                                worth, offer.Currency, offer.Price));
  }
}

}  // namespace Vantor
