/*
 * Measures what money can be made by trades alone. The constructor tries endless deals on a rich
 * copy of the player and derives a worth in pennies for each currency they take, or finds a chain
 * that gains without limit. `MakeGains` then uses these worths to pick deals and the best moment
 * for each, and `GetWealth` to value the account before and after. Trying a deal at other moments
 * shifts the account's shared time, which has to be put back afterwards. `Compare` runs all this
 * for a day with battles and one without.
 */
#include "testing/deal_search.h"

#include <algorithm>
#include <utility>

#include "content/schema/economy_sheets.h"
#include "platform/text/format.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/cheats.h"
#include "player_model/rules/currency_utils.h"
#include "player_model/rules/purchase_rules.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/store_activity.h"
#include "testing/simulated_player.h"

namespace Vantor::TarvoShared {

using Pellix::Format;

DealSearch::DealSearch(TestAccount& account, int moments) : account_(account), moments_(moments) {
  // The worths are found once, for the account as it is now, so later calls of `GetWealth` measure
  // with the same scale.
  FindWorths();
}

// A deal keeps a view of the store's uid, so it must not outlive the account's content.
std::vector<DealSearch::Deal> DealSearch::ListDeals(const PlayerModel& player) const {
  std::vector<Deal> deals;
  for (const Pellix::Row& row : account_.Content.GetRows(SheetId::Stores)) {
    const std::string_view store = row.GetUid();
    for (const auto& item : LookupAllStoreItems(player, store)) {
      for (const bool is_pack : {false, true}) {
        // An item is offered singly and, if it has a pack size, also as a pack.
        if (is_pack && item->PackQuantity <= 0) continue;
        deals.push_back({.Name = Format("{0} of {1}", item->ItemUid, store),
                         .Make =
                             [=](PlayerModel& buyer) {
                               PurchaseItem(buyer, store, item->ItemUid, item->Quantity,
                                            item->StoreIndex, is_pack);
                             },
                         .IsEndless = item->Stock <= 0});
      }
    }
    for (const auto& bundle : LookupAvailableStoreBundles(player, store)) {
      // `PurchaseBundle` leaves the check of the stock to the backend.
      if (!IsItemInStock(GetActivityForStoreIfExists(player, store),
                         {bundle->ItemUid, 1, bundle->StoreIndex}, bundle->Stock, 1)) {
        continue;
      }
      deals.push_back({.Name = bundle->ItemUid, .Make = [=](PlayerModel& buyer) {
                         PurchaseBundle(buyer, store, bundle->ItemUid, bundle->StoreIndex);
                       }});
    }
  }
  // The rate may depend on the amount, through rounding or discounts, so several sizes are tried.
  for (const int32_t amount : {1, 100, 10'000, 1'000'000, 1'000'000'000}) {
    deals.push_back({.Name = Format("{0} pennies for amethyst", amount),
                     .Make = [=](PlayerModel& buyer) { ConvertHardToSoftCurrency(buyer, amount); },
                     .IsEndless = true});
  }
  deals.push_back({.Name = "broth for amethyst",
                   .Make = [](PlayerModel& buyer) { ConvertHardToEnergyCurrency(buyer, 1); },
                   .IsEndless = true});
  return deals;
}

// Works on a clone, so `player` keeps its state whether the deal succeeds or fails halfway.
// Exceptions other than `RuleException` are passed on.
std::optional<DealSearch::Change> DealSearch::Try(const Deal& deal,
                                                  const PlayerModel& player) const {
  PlayerModel buyer = player.Clone();
  try {
    deal.Make(buyer);
  } catch (const RuleException&) {
    return std::nullopt;
  }
  Change change;
  for (const auto& [uid, item] : buyer.Inventory->Items) {
    // Subtracted in 64 bits, since the difference of two 32-bit quantities may not fit into 32.
    const int64_t added = int64_t{item->Quantity} - player.Inventory->GetQuantity(uid);
    if (added != 0) change[uid] = added;
  }
  return change;
}

void DealSearch::FindWorths() {
  const int64_t now = account_.Context.Time;
  PlayerModel rich = account_.Player->Clone();
  // With a billion of each currency, deals are not refused for lack of money.
  for (const std::string_view currency : CurrencyUtils::GetAllCurrencyUids()) {
    PlayerCheatsUtils::SetInventoryItem(rich, currency, "", 1'000'000'000);
  }
  std::vector<std::pair<std::string, Change>> outcomes;
  for (const Deal& deal : ListDeals(rich)) {
    // A deal with limited stock cannot carry an endless chain, so it must not set a worth.
    if (!deal.IsEndless) continue;
    for (int moment = 0; moment < moments_; moment++) {
      // The time counts milliseconds, so each step is one second.
      account_.Context.Time = now + moment * 1000;
      if (const auto change = Try(deal, rich)) outcomes.emplace_back(deal.Name, *change);
    }
  }
  account_.Context.Time = now;

  // Each round finds chains that are at least one deal longer.
  constexpr int kLongestWay = 10;
  for (int round = 0; round < kLongestWay; round++) {
    // A worth found in one round raises the value of deals that pay in that currency in the next.
    for (const auto& [deal, change] : outcomes) {
      // The first item that the deal takes, in the order of uids, is treated as its price; others
      // taken count against what it brings.
      const auto price = std::ranges::find_if(change, [](const auto& c) { return c.second < 0; });
      if (price == change.end()) {
        // The deal returns all that it costs, and perhaps more.
        if (GetWorth(change) <= 0) continue;
        endless_gain_ = deal;
        return;
      }
      const auto paid = static_cast<double>(-price->second);
      // A currency seen for the first time starts with a worth of 0.
      double& worth = worths_[price->first];
      // Adds the price back to get the value of the rest, per unit paid. If 10 amethyst buy 500
      // pennies, the first round gives (500 + 0) / 10 = 50. In the next, the change is worth 0,
      // and (0 + 10 * 50) / 10 is 50 again, which is no improvement.
      const double brings = (GetWorth(change) + paid * worth) / paid;
      constexpr double kRounding = 1e-6;
      if (brings <= worth * (1 + kRounding)) continue;
      // A penny is the unit and stays at 1. If one penny buys more than a penny's worth, the chain
      // leads back to more pennies, and the worths would go on rising, so the search ends.
      if (price->first == "item_cur_soft") {
        endless_gain_ = Format("{0}: {1:F3} for 1", deal, brings);
        return;
      }
      worth = brings;
    }
  }
}

double DealSearch::GetWorth(const Change& change) const {
  double sum = 0;
  for (const auto& [uid, amount] : change) {
    const auto worth = worths_.find(uid);
    // Items without a worth, such as those that no endless deal takes, count as nothing.
    if (worth != worths_.end()) sum += worth->second * static_cast<double>(amount);
  }
  return sum;
}

double DealSearch::GetWealth() const {
  Change all;
  for (const auto& [uid, item] : account_.Player->Inventory->Items) all[uid] = item->Quantity;
  return GetWorth(all);
}

void DealSearch::MakeGains(int count) {
  // Starts another pass as long as the last one made a deal, since its proceeds and the later time
  // may allow new ones.
  for (bool has_gained = true; std::exchange(has_gained, false);) {
    // The list is from the start of the pass; `Try` refuses deals that have become impossible
    // since.
    for (const Deal& deal : ListDeals(*account_.Player)) {
      const int64_t now = account_.Context.Time;
      int64_t best_time = 0;
      double best = 1;  // Less than a penny is rounding.
      for (int moment = 0; moment < moments_; moment++) {
        account_.Context.Time = now + moment * 1000;
        const auto change = Try(deal, *account_.Player);
        // Only a better result replaces the best, so of equal moments the earliest is kept.
        if (!change || GetWorth(*change) <= best) continue;
        best = GetWorth(*change);
        best_time = account_.Context.Time;
      }
      account_.Context.Time = now;
      if (best_time == 0) continue;
      // Tested after a gain is found: with a `count` of 2, two deals are made and the third one
      // ends the search. The time has been put back by then.
      if (count-- == 0) return;
      // The time stays at the chosen moment, so the next deal is searched from there on and time
      // does not run backwards.
      account_.Context.Time = best_time;
      deal.Make(*account_.Player);
      has_gained = true;
    }
  }
}

MoneyOfADay MoneyOfADay::Compare(int days, int moments) {
  MoneyOfADay money;
  // Both ways start from a new player with the same days behind them, so neither day affects the
  // other.
  for (const bool fights : {true, false}) {
    SimulatedPlayer player(PlayStyle::EAGER);
    for (int day = 0; day < days; day++) player.PlayDay();
    TestAccount& account = player.GetAccount();
    // Adds enough money for large exchanges, which may be cheaper.
    account.Player->Inventory->AddItem("item_cur_soft", 100'000);
    account.Player->Inventory->AddItem("item_cur_hard", 2'000);
    DealSearch search(account, moments);
    money.EndlessGain = search.GetEndlessGain();
    // Taken after the extra money was added, so that it doesn't count as a gain.
    const double before = search.GetWealth();
    player.BeginToSave();
    if (fights) {
      player.PlayDay();
    } else {
      constexpr int kVisits = 4;
      constexpr int kDealsOfAVisit = 100;
      for (int visit = 0; visit < kVisits; visit++) {
        // Four visits, six hours apart.
        account.PassSeconds(24 * 3600 / kVisits);
        player.Claim();
        player.SendHeroesAlone();
        // Comes last in the visit, so that what was claimed and earned can be traded at once.
        search.MakeGains(kDealsOfAVisit);
      }
    }
    (fights ? money.ByPlaying : money.ByClicking) = search.GetWealth() - before;
  }
  return money;
}

}  // namespace Vantor::TarvoShared
