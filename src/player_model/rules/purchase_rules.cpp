#include "player_model/rules/purchase_rules.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/schema/economy_sheets.h"
#include "platform/format.h"
#include "platform/numbers.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/shared_context.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/reward_times.h"
#include "player_model/rules/store_activity.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

using Pellix::Format;
using Portway::SharedUtils::AddSaturated;

namespace {

template <class T>
RecordMap<T> CopyRecords(const RecordMap<T>& records) {
  RecordMap<T> copies;
  for (const auto& [uid, record] : records) copies.Add(uid, std::make_shared<T>(*record));
  return copies;
}

/// Takes back what happens to the stores unless it is kept. They are refreshed before a purchase,
/// but the backend hears only of those that are made, and counts each store's periods from its
/// first refresh.
class StoreRollback {
 public:
  explicit StoreRollback(PlayerModel& player)
      : player_(player), store_(player.Store), seeables_(player.Seeables) {
    player.Seeables = CopyRecords(seeables_);
    player.Store = std::make_shared<Store>(*store_);
    player.Store->PurchaseHistory = CopyRecords(store_->PurchaseHistory);
    for (const auto& [uid, activity] : player.Store->PurchaseHistory) {
      if (!activity->Statistics) continue;
      for (auto& stats : *activity->Statistics) {
        stats = std::make_shared<StoreActivityStats>(*stats);
      }
    }
  }
  StoreRollback(const StoreRollback&) = delete;
  StoreRollback& operator=(const StoreRollback&) = delete;
  ~StoreRollback() {
    if (is_kept_) return;
    player_.Store = store_;
    player_.Seeables = seeables_;
  }

  void Keep() { is_kept_ = true; }

 private:
  PlayerModel& player_;
  std::shared_ptr<Store> store_;
  RecordMap<Seeable> seeables_;
  bool is_kept_ = false;
};

/// What a purchase costs.
struct Price {
  std::string Currency;
  int32_t Amount = 0;
  /// It fills up an empty offer, which then gives one purchase.
  bool IsRestock = false;
};

}  // namespace

[[noreturn]] static void RefuseItem(const PlayerModel& player, const StoreItem& item,
                                    const OfferKey& offer, bool is_pack, GameStatus status,
                                    std::string_view problem) {
  throw ModelException(
      status,
      Format("Error trying to purchaseItem {0} (x{1}) from {2} error='{3}' "
             "isPack={4} currency={5} price={6} inventory={7}",
             offer.ItemUid, offer.Quantity, item.StoreUid, problem,
             Pellix::Numbers::ToText(is_pack), item.Currency, is_pack ? item.PackPrice : item.Price,
             player.Inventory->GetQuantity(item.Currency)));
}

static Price GetPrice(const PlayerModel& player, const StoreItem& item, const OfferKey& offer,
                      bool is_pack) {
  const auto require = [&](bool is_met, GameStatus status, std::string_view problem) {
    if (!is_met) RefuseItem(player, item, offer, is_pack, status, problem);
  };
  const int32_t count = is_pack ? item.PackQuantity : 1;
  Price price{.Currency = item.Currency, .Amount = is_pack ? item.PackPrice : item.Price};
  if (IsItemInStock(player, item.StoreUid, offer, item.Stock, count)) {
    ValidateAmount(price.Amount);
    require(HasEnoughResources(player, price.Currency, price.Amount),
            GameStatus::NotEnoughResources, "in stock but not enough resources");
    if (!is_pack && GetStorePurchasableTimeRemaining(item, true) >= 0)
      price.Amount = item.SalePrice;
  } else {
    require(item.CanRestock(), GameStatus::NotEnoughStock, "not in stock and cannot restock");
    price = {.Currency = std::string(ConstantUtils::Get(GameConstants::HARD_CURRENCY)),
             .Amount = CalculateScaledRestockPrice(player, item),
             .IsRestock = true};
    require(HasEnoughResources(player, price.Currency, price.Amount),
            GameStatus::NotEnoughResources,
            "not in stock and can restock but not enough hard currency");
  }
  ValidateAmount(price.Amount);
  require(!item.HasTimeLimit() || GetStorePurchasableTimeRemaining(item, false) >= 0,
          GameStatus::NotWithinDuration, "time ran out");
  return price;
}

/// All at once, from one generator.
static LootItems OpenCrates(std::string_view crate, int32_t count) {
  const SharedContext& context = ContextLocator::GetContext();
  SharedRandom random = RewardUtils::GetLootRandom(context.PlayerId, context.Time);
  LootItems rewards;
  for (int32_t i = 0; i < count; i++) {
    const LootItems loot = RewardUtils::ResolveCrateLoot(crate, random);
    rewards.insert(rewards.end(), loot.begin(), loot.end());
  }
  return rewards;
}

static void TrackCrates(PlayerModel& player, std::string_view crate, int32_t count) {
  TrackOperation(player, OperationTypes::OPEN_ANY_CRATE, count);
  for (const std::string_view tag :
       ContextLocator::GetContext().Content.GetStringArray(crate, InventoryItemsColumnId::Tags)) {
    TrackOperation(player, OperationTypes::OPEN_CRATE_TAGGED, tag, count);
  }
}

PurchaseResult PurchaseItem(PlayerModel& player, std::string_view store, std::string_view item_uid,
                            int32_t quantity, int32_t index, bool is_pack) {
  StoreRollback stores(player);
  AutoRefreshAllStoresAsNeeded(player);
  const auto item =
      std::make_shared<StoreItem>(LookupStoreItem(player, store, item_uid, quantity, index));
  const OfferKey offer{item_uid, quantity, item->StoreIndex};
  const Price price = GetPrice(player, *item, offer, is_pack);
  const int32_t count = is_pack ? item->PackQuantity : 1;
  ValidateAmount(count);
  const bool is_crate = RewardUtils::IsChestItem(item->ItemUid);
  const LootItems rewards =
      is_crate ? OpenCrates(item->ItemUid, count)
               : LootItems(count, Loot{.Uid = item->ItemUid, .Quantity = item->Quantity});
  for (const Loot& loot : rewards) ValidateAmount(loot.Quantity);

  PurchaseResult result;
  result.StoreItem = item;
  result.Rewards = RewardUtils::AggregateDuplicateLoot(rewards);
  if (item->IsDrawn) GetOrAddStoreActivity(player, store);
  if (price.IsRestock) {
    result.RestockCount = Restock(GetOrAddStoreActivity(player, store), offer);
    result.RestockPrice = price.Amount;
  }
  stores.Keep();
  player.SpendMod = AddSaturated(player.SpendMod, std::max(item->PvpSpendMod, 0));
  DeductResource(player, price.Currency, price.Amount);
  if (is_crate) TrackCrates(player, item->ItemUid, count);
  Redeem(player, rewards);
  if (item->Stock > 0) CountPurchase(GetOrAddStoreActivity(player, store), offer, count);
  return result;
}

PurchaseResult PurchaseBundle(PlayerModel& player, std::string_view store,
                              std::string_view bundle_uid, int32_t index) {
  StoreRollback stores(player);
  AutoRefreshAllStoresAsNeeded(player);
  const auto refuse = [&](GameStatus status) {
    throw ModelException(status,
                         Format("Error trying to purchaseBundle {0} from {1}", bundle_uid, store));
  };
  // Outside of stores bundles have no price.
  if (store.empty()) refuse(GameStatus::InvalidArgument);
  const auto bundle = LookupStoreBundle(player, bundle_uid, store, index);
  if (!bundle) refuse(GameStatus::NotWithinDuration);
  ValidateAmount(bundle->Price);
  if (!HasEnoughResources(player, bundle->Currency, bundle->Price)) {
    refuse(GameStatus::NotEnoughResources);
  }
  stores.Keep();
  player.SpendMod = AddSaturated(player.SpendMod, std::max(bundle->PvpSpendMod, 0));
  DeductResource(player, bundle->Currency, bundle->Price);
  Redeem(player, bundle->Items);
  if (bundle->Stock > 0) {
    CountPurchase(GetOrAddStoreActivity(player, store), {bundle_uid, 1, bundle->StoreIndex}, 1);
  }
  PurchaseResult result;
  result.Rewards = RewardUtils::AggregateDuplicateLoot(bundle->Items);
  result.StoreBundle = bundle;
  result.PurchasePrice = bundle->Price;
  return result;
}

LootItems TryClaimDailyCrate(const std::shared_ptr<PlayerModel>& player) {
  SharedContext& context = ContextLocator::GetContext();
  const Pellix::Row& reward = context.Content.GetRow(SheetId::Rewards, "reward_daily_crate");
  const int32_t amount = reward.GetInt(RewardsColumnId::Amount);
  if (amount < 1 || !RewardUtils::IsDailyCrateEligible(player->LastDailyCrateRedeemedTimestamp,
                                                       player->TimeZoneOffset)) {
    return {};
  }
  const std::string_view crate = reward.GetString(RewardsColumnId::ItemUid, "");
  const int32_t count = RewardUtils::IsChestItem(crate) ? amount : 0;
  const LootItems rewards = OpenCrates(crate, count);
  Redeem(*player, rewards);
  const auto event = std::make_shared<OperationTrackingEvent>();
  event->Player = player;
  event->OperationType = OperationTypes::OPEN_ANY_CRATE;
  event->Amount = count;
  context.EventManager.PostEvent(event);
  player->LastDailyCrateRedeemedTimestamp = context.Time;
  return RewardUtils::AggregateDuplicateLoot(rewards);
}

}  // namespace Vantor::TarvoShared
