#include "player_model/rules/store_activity.h"

#include "content/content_database.h"
#include "content/schema/economy_sheets.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/shared_context.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/account_rules.h"
#include "player_model/rules/date_time_utils.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

const StoreActivity* FindStoreActivity(const PlayerModel& player, std::string_view store) {
  const auto* found = player.Store->PurchaseHistory.Find(store);
  return found ? found->get() : nullptr;
}

StoreActivity& GetOrAddStoreActivity(PlayerModel& player, std::string_view store) {
  auto& history = player.Store->PurchaseHistory;
  if (!history.ContainsKey(store)) history.Add(store, std::make_shared<StoreActivity>());
  return *history.Get(store);
}

static StoreActivityStats* FindStats(const StoreActivity& activity, const OfferKey& offer) {
  if (!activity.Statistics) return nullptr;
  for (const auto& stats : *activity.Statistics) {
    if (View(stats->Uid) == offer.ItemUid && stats->Quantity == offer.Quantity &&
        (stats->Index == offer.Index || stats->Index == -1)) {
      return stats.get();
    }
  }
  return nullptr;
}

bool IsItemInStock(const PlayerModel& player, std::string_view store, const OfferKey& offer,
                   int32_t stock, int32_t count) {
  const StoreActivity* activity = FindStoreActivity(player, store);
  if (stock <= 0 || !activity) return true;
  const StoreActivityStats* stats = FindStats(*activity, offer);
  return int64_t{stock} - count >= (stats ? stats->Purchases : 0);
}

void CountPurchase(StoreActivity& activity, const OfferKey& offer, int32_t count) {
  if (!activity.Statistics) activity.Statistics.emplace();
  StoreActivityStats* stats = FindStats(activity, offer);
  if (!stats) {
    activity.Statistics->push_back(std::make_shared<StoreActivityStats>(
        StoreActivityStats{std::string(offer.ItemUid), offer.Quantity, offer.Index}));
    stats = activity.Statistics->back().get();
  }
  stats->Purchases = Portway::SharedUtils::AddSaturated(stats->Purchases, count);
}

int32_t Restock(StoreActivity& activity, const OfferKey& offer) {
  StoreActivityStats* stats = FindStats(activity, offer);
  if (!stats) {
    throw FatalException(GameStatus::CannotRestock,
                         "Tried to restock when there were no purchases.");
  }
  stats->Purchases = 0;
  return ++stats->Restocks;
}

int32_t GetTrueRestockCost(const StoreActivity& activity, const OfferKey& offer,
                           int32_t first_cost) {
  const StoreActivityStats* stats = FindStats(activity, offer);
  if (!stats) return first_cost;
  const int32_t factor = ConstantUtils::Get(GameConstants::STORE_RESTOCK_SCALING_FACTOR);
  const int32_t max = ConstantUtils::Get(GameConstants::STORE_RESTOCK_MAXIMUM_COST);
  int64_t cost = first_cost;
  for (int32_t i = 0; i < stats->Restocks; i++) {
    const int64_t next = cost * factor / 100;
    if (next > max) return max;
    if (next == cost) break;
    cost = next;
  }
  return Portway::SharedUtils::Saturate(cost);
}

/// Those of bundles with a limit last: they can be bought so often and no more.
static void ResetStatistics(StoreActivity& activity) {
  if (!activity.Statistics) return;
  for (const auto& stats : *activity.Statistics) {
    const Pellix::Row& bundle =
        ContextLocator::GetContext().Content.GetRow(SheetId::StoreBundles, View(stats->Uid));
    if (bundle.GetInt(StoreBundlesColumnId::PurchaseLimit) >= 1) continue;
    stats->Purchases = 0;
    stats->Restocks = 0;
  }
}

void AutoRefresh(PlayerModel& player, std::string_view store, bool is_seen) {
  const SharedContext& context = ContextLocator::GetContext();
  const int64_t period =
      context.Content.GetInt(store, StoresColumnId::RefreshInterval) * DateTimeUtils::ONE_MINUTE_MS;
  if (period <= 0) return;
  StoreActivity& activity = GetOrAddStoreActivity(player, store);
  if (activity.LastRefreshTime == 0) {
    activity.LastRefreshTime = context.Time;
    return;
  }
  const int64_t periods = DateTimeUtils::GetElapsed(activity.LastRefreshTime) / period;
  if (periods <= 0) return;
  activity.LastRefreshTime += periods * period;
  ResetStatistics(activity);
  MarkSeen(player, store, is_seen);
}

}  // namespace Vantor::TarvoShared
