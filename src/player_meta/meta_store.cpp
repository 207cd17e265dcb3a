#include "analytics/analytics.h"
#include "backend/args/store_args.h"
#include "core/logging/debug.h"
#include "game/event_observers.h"
#include "player_meta/meta_support.h"
#include "player_model/game_status.h"
#include "player_model/rules/account_rules.h"
#include "player_model/rules/character_rules.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/purchase_rules.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/store_activity.h"
#include "player_model/rules/store_offers.h"
#include "player_model/rules/store_refresh.h"

namespace Vantor::PlayerMetaUtils {

// The player's inventory

int32_t GetInventoryQuantity(Uid item) { return GetPlayer()->Inventory->GetQuantity(item); }

RecordList<Rules::InventoryItem> GetInventoryItems() {
  return ListRecords(GetPlayer()->Inventory->Items);
}

int32_t GetEnergy() { return Rules::GetEnergy(*GetPlayer()); }
int32_t GetHardCurrency() { return Rules::GetHardCurrency(*GetPlayer()); }
int32_t GetXpItemAmountOwned() { return Rules::GetXpItemAmountOwned(*GetPlayer()); }
bool HasEnoughResources(Uid item, int32_t amount) { return GetInventoryQuantity(item) >= amount; }
bool HasEnoughXpItems(int32_t count) { return GetXpItemAmountOwned() >= count; }

bool ConvertHardToSoftCurrency(int32_t amount, Uid uid, std::string_view reference_data) {
  if (amount <= 0) return false;
  Rules::CurrencyConversionArgs args;
  args.Amount = amount;
  if (!uid.empty()) args.Uid = uid;
  args.Context = reference_data;
  return Predict({"currency.convertSoft", std::move(args)},
                 [&](PlayerModel& player) { Rules::ConvertHardToSoftCurrency(player, amount); });
}

bool ConvertHardToEnergyCurrency(int32_t amount) {
  if (amount <= 0) return false;
  Rules::CurrencyConversionArgs args;
  args.Amount = amount;
  return Predict({"currency.convertEnergy", std::move(args)},
                 [&](PlayerModel& player) { Rules::ConvertHardToEnergyCurrency(player, amount); });
}

void TryClaimEnergyReward() {
  Predict({"store.claimEnergyReward", Rules::ClaimEnergyArgs()}, Rules::TryClaimEnergyReward);
}

void CollectLoot(const RecordList<Rules::Loot>& loot) {
  const auto player = GetPlayer();
  for (const auto& item : loot) {
    if (item) Rules::AddResource(*player, View(item->Uid), item->Quantity);
  }
  FlushEvents();
}

void SendTrackAnyCrateOperationEvent(int32_t opened) {
  Rules::TrackOperation(*GetPlayer(), Rules::OperationTypes::OPEN_ANY_CRATE, opened);
}

// The shop's offers

RecordList<Rules::StoreItem> GetStoreItems(Uid store) {
  return Rules::LookupAllStoreItems(*GetPlayer(), store);
}

std::shared_ptr<Rules::StoreItem> GetStoreItem(Uid store, Uid item, int32_t quantity) {
  return std::make_shared<Rules::StoreItem>(
      Rules::LookupStoreItem(*GetPlayer(), store, item, quantity, -1));
}

std::shared_ptr<Rules::StoreBundle> GetStoreBundle(Uid bundle) {
  return Rules::LookupStoreBundle(*GetPlayer(), bundle);
}

RecordList<Rules::StoreBundle> GetAvailableStoreBundles(Uid store) {
  return Rules::LookupAvailableStoreBundles(*GetPlayer(), store);
}

bool IsStoreItemInStock(Uid store, Uid item, int32_t quantity, int32_t index, int32_t stock,
                        int32_t count) {
  return Rules::IsItemInStock(Rules::GetActivityForStoreIfExists(*GetPlayer(), store),
                              {item, quantity, index}, stock, count);
}

int64_t GetStorePurchasableTimeRemaining(const Rules::StorePurchasable& offer, bool for_sale) {
  UpdateTime();
  return Rules::GetStorePurchasableTimeRemaining(offer, for_sale);
}

Rules::OfferPrice GetOfferPrice(const Rules::StorePurchasable& offer, bool is_pack) {
  UpdateTime();
  return Rules::GetOfferPrice(*GetPlayer(), offer, is_pack);
}

int32_t GetStoreItemScaledRestockCost(const Rules::StoreItem& item) {
  return Rules::CalculateScaledRestockPrice(*GetPlayer(), item);
}

int64_t GetStoreLastRefreshTime(Uid store) {
  const Rules::StoreActivity* activity = Rules::GetActivityForStoreIfExists(*GetPlayer(), store);
  return activity ? activity->LastRefreshTime : 0;
}

int64_t GetStoreRefreshSecondsRemaining(Uid store, int64_t refresh_interval) {
  return (GetStoreLastRefreshTime(store) + refresh_interval - GetTime()) / 1000;
}

bool IsStoreSeenAfterRefresh(Uid store) { return Rules::HasSeen(*GetPlayer(), store); }
bool MarkStoreAsSeenAfterRefresh(Uid store) { return MarkAsSeen(store, true); }

bool UpdateStoreAutoRefresh(Uid store, bool is_seen) {
  Rules::StoreArgs args;
  args.StoreUid = store;
  args.IsSeen = is_seen;
  return Predict(
      {"store.autoRefresh", std::move(args)},
      [&](PlayerModel& player) { Rules::AutoRefresh(player, store, is_seen); },
      [] { SendClientEvent(EventId::ShopRefreshed); });
}

// Buying

static std::optional<Rewards> Purchase(
    PlayerCommand command, const std::function<Rules::PurchaseResult(PlayerModel&)>& rule) {
  Rewards rewards;
  if (Predict(std::move(command), [&](PlayerModel& player) { rewards = rule(player).Rewards; })) {
    return rewards;
  }
  Analytics::LogKpi(KpiId::EventCountPurchaseFailedLogObject);
  return std::nullopt;
}

static void OnPurchaseCompleted(Reply& reply) {
  if (IsSuccessful(static_cast<Rules::GameStatus>(reply.GetStatus()))) {
    SendClientEvent(EventId::ItemPurchaseServerCommandCompleted);
  } else {
    Debug::LogErrorFormat("[PlayerMetaUtils.OnPurchaseCompleted] - Server returned status: {0}",
                          reply.GetStatus());
  }
}

std::optional<Rewards> StorePurchaseItem(Uid store, Uid item, int32_t quantity, int32_t index,
                                         bool is_pack) {
  Rules::StoreItemArgs args;
  args.StoreUid = store;
  args.ItemUid = item;
  args.Quantity = quantity;
  args.Index = index;
  args.IsPackPurchase = is_pack;
  return Purchase({"store.purchaseItem", std::move(args), OnPurchaseCompleted},
                  [&](PlayerModel& player) {
                    return Rules::PurchaseItem(player, store, item, quantity, index, is_pack);
                  });
}

std::optional<Rewards> StorePurchaseBundle(Uid store, Uid bundle, int32_t index) {
  Rules::StoreBundleArgs args;
  args.StoreUid = store;
  args.BundleUid = bundle;
  args.Index = index;
  return Purchase({"store.purchaseBundle", std::move(args)}, [&](PlayerModel& player) {
    return Rules::PurchaseBundle(player, store, bundle, index);
  });
}

std::optional<Rewards> TryClaimDailyCrate() {
  Rewards rewards;
  const bool is_sent =
      Predict({"store.claimDailyCrate", Rules::StoreArgs(),
               Announce(EventId::DailyCrateServerCommandCompleted)},
              [&](PlayerModel&) { rewards = Rules::TryClaimDailyCrate(GetPlayer()); });
  return is_sent ? std::optional(std::move(rewards)) : std::nullopt;
}

}  // namespace Vantor::PlayerMetaUtils
