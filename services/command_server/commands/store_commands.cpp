#include "backend/args/store_args.h"
#include "player_model/rules/purchase_rules.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/store_activity.h"
#include "player_model/rules/store_offers.h"
#include "player_model/rules/store_refresh.h"
#include "services/command_server/command.h"
#include "services/command_server/commands/rule_command.h"

namespace Vantor {

namespace {

using namespace TarvoShared;

// These commands repeat checks of the game's store screen, because a modified game could skip them.
// If a check fails, the purchase isn't stored.

void BuyItem(Call& call, const StoreItemArgs& args) {
  PlayerModel& player = call.GetPlayer();
  const std::string_view store = View(args.StoreUid);
  const auto is_named = [&](const StoreItem& offer) {
    return offer.ItemUid == View(args.ItemUid) && offer.Quantity == args.Quantity;
  };
  // Must be checked before the purchase, which may refresh the store and replace the offer.
  const bool was_shown =
      args.Index >= 0 && is_named(LookupStoreItem(player, store, "", 0, args.Index));
  const PurchaseResult result = PurchaseItem(player, store, View(args.ItemUid), args.Quantity,
                                             args.Index, args.IsPackPurchase);
  // The game sends the item's name and its place in the store. Both must belong to the same offer.
  // Otherwise a modified game could buy one item and reduce the stock of another.
  Require(was_shown || is_named(*result.StoreItem), GameStatus::InvalidArgument,
          "The store has another offer in that place");
  Require(!args.IsPackPurchase || result.StoreItem->PackQuantity > 0, GameStatus::InvalidArgument,
          "The offer has no pack");
}

void BuyBundle(Call& call, const StoreBundleArgs& args) {
  PlayerModel& player = call.GetPlayer();
  const std::string_view store = View(args.StoreUid);
  const std::string_view uid = View(args.BundleUid);
  const auto bundle = PurchaseBundle(player, store, uid, args.Index).StoreBundle;
  Require(bundle->LimitedTimeStart <= GetNow() && GetNow() <= bundle->LimitedTimeEnd,
          GameStatus::NotWithinDuration, "The bundle is not offered now");
  // Checks that the player hasn't bought more than the stock. This purchase is already counted, so
  // the last argument (the number of additional purchases) is 0.
  Require(IsItemInStock(GetActivityForStoreIfExists(player, store), {uid, 1, bundle->StoreIndex},
                        bundle->Stock, 0),
          GameStatus::NotEnoughStock, "The bundle is sold out");

  // Limits the player's purchases of this bundle in all stores together. The account only has a
  // separate count for each store.
  Database& database = call.Backend.Database;
  database.Run("INSERT INTO bundle_purchases (player, bundle) VALUES (?, ?)", {call.PlayerId, uid});
  const int64_t bought =
      database.GetInt("SELECT count(*) FROM bundle_purchases WHERE player = ? AND bundle = ?",
                      {call.PlayerId, uid});
  Require(bundle->NumAvailable <= 0 || bought <= bundle->NumAvailable, GameStatus::NotEnoughStock,
          "The player has had this bundle as often as anybody may");
}

void ClaimDailyCrate(Call& call, const StoreArgs&) { TryClaimDailyCrate(call.Account->Player); }

}  // namespace

Commands GetStoreCommands() {
  using enum Sender;
  using enum Command::Checksum;
  return {
      {"player.store.purchaseItem", Player, BuyItem, AfterPayment},
      {"player.store.purchaseBundle", Player, BuyBundle, AfterPayment},
      {"player.store.autoRefresh", Player,
       Apply<AutoRefresh, &StoreArgs::StoreUid, &StoreArgs::IsSeen>},
      {"player.store.claimDailyCrate", Player, ClaimDailyCrate},
      {"player.store.claimEnergyReward", Player, Apply<TryClaimEnergyReward>},
      {"player.currency.convertSoft", Player,
       Apply<ConvertHardToSoftCurrency, &CurrencyConversionArgs::Amount>, AfterPayment},
      {"player.currency.convertEnergy", Player,
       Apply<ConvertHardToEnergyCurrency, &CurrencyConversionArgs::Amount>, AfterPayment},
  };
}

}  // namespace Vantor
