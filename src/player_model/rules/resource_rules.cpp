/*
 * Adds items and currencies to the inventory, takes them out, and keeps what depends on them in
 * step: the energy timer, squads unlocked by items, tracked operations and update events.
 * `AddResource` is the usual way in, and `Redeem` calls it for each piece of loot. Currency bought
 * with hard currency goes through `Convert`, which bypasses the timer. The `Validate` functions
 * are meant to run before an account is changed, because adding and deducting don't check their
 * amounts.
 */
#include "player_model/rules/resource_rules.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/schema/economy_sheets.h"
#include "platform/text/format.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/player_model_updated_event.h"
#include "player_model/context/shared_context.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/currency_utils.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/operation_tracking.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

using Pellix::Format;
using Portway::SharedUtils::MultiplySaturated;
using Portway::SharedUtils::Saturate;

static bool IsEnergy(std::string_view uid) {
  return uid == ConstantUtils::Get(GameConstants::ENERGY_CURRENCY);
}

/// If the item's type is squad, unlocks the item's squad.
static void UnlockSquadOf(PlayerModel& player, std::string_view item) {
  const Pellix::Row& row = GetContent().GetRow(SheetId::InventoryItems, item);
  if (row.GetString(InventoryItemsColumnId::Type) != "Squad") return;
  // Looks at the quantity held, not the amount just added, so adding 0 of an item that the player
  // doesn't have unlocks nothing.
  if (player.Inventory->GetQuantity(item) <= 0) return;
  const std::string_view squad = row.GetString(InventoryItemsColumnId::ItemRefUid, "");
  // Stops if the item names no squad or the squad is already owned, so a second copy of the item
  // neither replaces the squad's data nor posts an update.
  if (squad.empty() || player.Squads.ContainsKey(squad)) return;
  player.Squads.Add(squad, std::make_shared<SquadData>(SquadData{std::string(squad)}));
  PostUpdate(PlayerModelUpdateType::UnlockedSquad, squad);
}

static void Add(PlayerModel& player, std::string_view uid, int32_t amount) {
  PostUpdate(PlayerModelUpdateType::ResourceUpdated, uid);
  try {
    TrackOperation(player, OperationTypes::COLLECT_RESOURCE, uid, amount);
  } catch (const ModelException&) {
    // The player gets the item all the same.
  }
  player.Inventory->AddItem(uid, amount);
}

// Energy may stop the timer; anything else may unlock a squad.
void AddResource(PlayerModel& player, std::string_view uid, int32_t amount) {
  Add(player, uid, amount);
  if (IsEnergy(uid)) {
    ResetEnergyTimerIfCapped(player);
  } else {
    UnlockSquadOf(player, uid);
  }
}

void ResetEnergyTimerIfCapped(PlayerModel& player) {
  // A time of 0 means that the timer is stopped. Whoever spends energy below the limit has to
  // start it again, since `DeductResource` doesn't.
  if (GetEnergy(player) >= ConstantUtils::Get(GameConstants::ENERGY_CURRENCY_MAX)) {
    player.LastEnergyRewardsRedeemedTimestamp = 0;
  }
}

void DeductResource(PlayerModel& player, std::string_view uid, int32_t amount) {
  const int32_t held = player.Inventory->GetQuantity(uid);
  PostUpdate(PlayerModelUpdateType::ResourceUpdated, uid);
  // Takes at most what is held and nothing for a negative amount: 75 of 50 removes 50. It doesn't
  // report a shortage, so callers must check the balance first.
  player.Inventory->RemoveItem(uid, std::max(std::min(amount, held), 0));
}

// A negative price would pass, so prices from the content need `ValidateAmount` first.
bool HasEnoughResources(const PlayerModel& player, std::string_view uid, int32_t price) {
  return player.Inventory->GetQuantity(uid) >= price;
}

bool HasEnoughSoftCurrency(const PlayerModel& player, int32_t price) {
  return GetSoftCurrency(player) >= price;
}

// Adds the entries one by one. An exception halfway would leave the earlier ones in the account,
// so call `ValidateRewards` beforehand.
void Redeem(PlayerModel& player, const LootItems& rewards) {
  for (const Loot& loot : rewards) AddResource(player, View(loot.Uid), loot.Quantity);
}

int32_t GetSoftCurrency(const PlayerModel& player) {
  return player.Inventory->GetQuantity(ConstantUtils::Get(GameConstants::SOFT_CURRENCY));
}
int32_t GetHardCurrency(const PlayerModel& player) {
  return player.Inventory->GetQuantity(ConstantUtils::Get(GameConstants::HARD_CURRENCY));
}
int32_t GetEnergy(const PlayerModel& player) {
  return player.Inventory->GetQuantity(ConstantUtils::Get(GameConstants::ENERGY_CURRENCY));
}

// With an interval of 300 seconds, 1 energy each, 8 of 20 held and 650 seconds elapsed, the player
// gets 2 and the timer is set to 50 seconds ago.
void TryClaimEnergyReward(PlayerModel& player) {
  const int32_t interval = ConstantUtils::Get(GameConstants::REWARD_ENERGY_INTERVAL);
  if (interval < 1) {
    throw FatalException(GameStatus::MetaInconsistent,
                         Format("Invalid energy reward interval: {0}", interval));
  }
  const int64_t elapsed =
      DateTimeUtils::GetElapsed(player.LastEnergyRewardsRedeemedTimestamp) / 1000;
  // Subtracts in 64 bits, so that extreme values can't overflow before the result is capped.
  const int32_t missing =
      Saturate(int64_t{ConstantUtils::Get(GameConstants::ENERGY_CURRENCY_MAX)} - GetEnergy(player));
  // At or above the limit the stored time stays as it is. A time in the future gives a negative
  // `elapsed` and also ends here.
  if (missing <= 0 || elapsed < interval) return;
  // After a very long absence the product stops at the largest `int32_t` instead of wrapping
  // around.
  const int32_t grown = MultiplySaturated(Saturate(elapsed / interval),
                                          ConstantUtils::Get(GameConstants::REWARD_ENERGY_AMOUNT));
  // Keeps the progress towards the next portion.
  player.LastEnergyRewardsRedeemedTimestamp = GetNow() - elapsed % interval * 1000;
  // Must follow the change of the time above: when this fills the energy up, `AddResource` sets
  // the time to 0, which would otherwise be overwritten. `missing` is at least 1 here, so the
  // range of the clamp is valid.
  AddResource(player, ConstantUtils::Get(GameConstants::ENERGY_CURRENCY),
              std::clamp(grown, 0, missing));
}

// Makes all its checks before it takes or adds anything, and returns what was paid.
static int32_t Convert(PlayerModel& player, CurrencyType type, int32_t amount, int32_t cost) {
  if (amount < 1) {
    throw ModelException(GameStatus::InvalidArgument,
                         Format("Error trying to convert hard currency to soft currency, invalid "
                                "energy currency amount: {0}",
                                amount));
  }
  // A negative cost would pass the comparison with the balance below.
  ValidateAmount(cost);
  if (GetHardCurrency(player) < cost) {
    throw ModelException(GameStatus::NotEnoughResources,
                         Format("Error trying to convert hard currency to {0}currency, "
                                "insufficient funds: {1} / {2}",
                                type, cost, GetHardCurrency(player)));
  }
  DeductResource(player, ConstantUtils::Get(GameConstants::HARD_CURRENCY), cost);
  // Not by `AddResource`, which stops the energy timer at the limit: bought energy must not do
  // that.
  Add(player, CurrencyUtils::GetUid(type), amount);
  return cost;
}

// The cost is computed before `Convert` checks the amount, so the cost function also receives
// amounts below 1.
int32_t ConvertHardToSoftCurrency(PlayerModel& player, int32_t amount) {
  return Convert(player, CurrencyType::SoftCurrency, amount,
                 CurrencyUtils::GetHardCurrcencyCostForSoftCurrency(amount));
}

int32_t ConvertHardToEnergyCurrency(PlayerModel& player, int32_t amount) {
  return Convert(player, CurrencyType::EnergyCurrency, amount,
                 CurrencyUtils::GetHardCurrcencyCostForEnergyCurrency(amount));
}

// Zero is valid; a negative amount is treated as an error in the content.
void ValidateAmount(int32_t amount) {
  if (amount >= 0) return;
  throw FatalException(GameStatus::MetaInconsistent, Format("Invalid amount: {0}", amount));
}

void ValidateReward(std::string_view uid, int32_t amount) {
  if (uid.empty()) throw FatalException(GameStatus::MetaNotFound, "Reward not found ");
  ValidateAmount(amount);
  // The value isn't used. If the limit can't be read, this fails now, and not in
  // `ResetEnergyTimerIfCapped` after the energy has been added.
  if (IsEnergy(uid)) ConstantUtils::Get(GameConstants::ENERGY_CURRENCY_MAX);
}

void ValidateRewards(const LootItems& rewards) {
  for (const Loot& loot : rewards) ValidateReward(View(loot.Uid), loot.Quantity);
}

}  // namespace Vantor::TarvoShared
