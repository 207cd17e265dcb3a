#include "player_model/rules/resource_rules.h"

#include <algorithm>
#include <cmath>

#include "content/content_database.h"
#include "content/schema/economy_sheets.h"
#include "core/utils/string_utils.h"
#include "platform/format.h"
#include "platform/numbers.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/player_model_updated_event.h"
#include "player_model/context/shared_context.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/operation_tracking.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

using Pellix::Format;
using Portway::SharedUtils::MultiplySaturated;

/// An item that stands for troops brings them along.
static void UnlockSquadOf(PlayerModel& player, std::string_view item) {
  const Pellix::Row& row =
      ContextLocator::GetContext().Content.GetRow(SheetId::InventoryItems, item);
  if (row.GetString(InventoryItemsColumnId::Type) != "Squad") return;
  if (player.Inventory->GetQuantity(item) <= 0) return;
  const std::string_view squad = row.GetString(InventoryItemsColumnId::ItemRefUid, "");
  if (squad.empty() || player.Squads.ContainsKey(squad)) return;
  player.Squads.Add(squad, std::make_shared<SquadData>(SquadData{std::string(squad)}));
  PostUpdate(PlayerModelUpdateType::UnlockedSquad, squad);
}

static void Add(PlayerModel& player, std::string_view uid, int32_t amount) {
  PostUpdate(PlayerModelUpdateType::ResourceUpdated, uid);
  TrackOperation(player, OperationTypes::COLLECT_RESOURCE, uid, amount);
  player.Inventory->AddItem(uid, amount);
}

void AddResource(PlayerModel& player, std::string_view uid, int32_t amount) {
  Add(player, uid, amount);
  if (uid != ConstantUtils::Get(GameConstants::ENERGY_CURRENCY)) return UnlockSquadOf(player, uid);
  if (GetEnergy(player) >= ConstantUtils::Get(GameConstants::ENERGY_CURRENCY_MAX)) {
    player.LastEnergyRewardsRedeemedTimestamp = 0;
  }
}

void DeductResource(PlayerModel& player, std::string_view uid, int32_t amount) {
  const int32_t held = player.Inventory->GetQuantity(uid);
  PostUpdate(PlayerModelUpdateType::ResourceUpdated, uid);
  player.Inventory->RemoveItem(uid, std::max(std::min(amount, held), 0));
}

bool HasEnoughResources(const PlayerModel& player, std::string_view uid, int32_t price) {
  return player.Inventory->GetQuantity(uid) >= price;
}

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

void TryClaimEnergyReward(PlayerModel& player) {
  const int32_t interval = ConstantUtils::Get(GameConstants::REWARD_ENERGY_INTERVAL);
  if (interval < 1) {
    throw FatalException(GameStatus::MetaInconsistent,
                         Format("Invalid energy reward interval: {0}", interval));
  }
  const int64_t elapsed =
      DateTimeUtils::GetElapsed(player.LastEnergyRewardsRedeemedTimestamp) / 1000;
  const int32_t missing =
      ConstantUtils::Get(GameConstants::ENERGY_CURRENCY_MAX) - GetEnergy(player);
  if (missing <= 0 || elapsed < interval) return;
  const int64_t grown =
      elapsed / interval * ConstantUtils::Get(GameConstants::REWARD_ENERGY_AMOUNT);
  // What has grown of the next portion is not lost.
  player.LastEnergyRewardsRedeemedTimestamp =
      ContextLocator::GetContext().Time - elapsed % interval * 1000;
  AddResource(player, ConstantUtils::Get(GameConstants::ENERGY_CURRENCY),
              static_cast<int32_t>(std::clamp<int64_t>(grown, 0, missing)));
}

static int32_t Convert(PlayerModel& player, CurrencyType type, int32_t amount, int32_t cost) {
  if (amount < 1) {
    throw ModelException(GameStatus::InvalidArgument,
                         Format("Error trying to convert hard currency to soft currency, invalid "
                                "energy currency amount: {0}",
                                amount));
  }
  ValidateAmount(cost);
  if (GetHardCurrency(player) < cost) {
    throw ModelException(GameStatus::NotEnoughResources,
                         Format("Error trying to convert hard currency to {0}currency, "
                                "insufficient funds: {1} / {2}",
                                type, cost, GetHardCurrency(player)));
  }
  DeductResource(player, ConstantUtils::Get(GameConstants::HARD_CURRENCY), cost);
  const std::string_view uid = CurrencyUtils::GetUid(type);
  Add(player, uid, amount);
  UnlockSquadOf(player, uid);
  return cost;
}

int32_t ConvertHardToSoftCurrency(PlayerModel& player, int32_t amount) {
  return Convert(player, CurrencyType::SoftCurrency, amount,
                 CurrencyUtils::GetHardCurrcencyCostForSoftCurrency(amount));
}

int32_t ConvertHardToEnergyCurrency(PlayerModel& player, int32_t amount) {
  return Convert(player, CurrencyType::EnergyCurrency, amount,
                 CurrencyUtils::GetHardCurrcencyCostForEnergyCurrency(amount));
}

void ValidateAmount(int32_t amount) {
  if (amount >= 0) return;
  throw FatalException(GameStatus::MetaInconsistent, Format("Invalid amount: {0}", amount));
}

namespace CurrencyUtils {

std::string_view GetUid(CurrencyType type) {
  switch (type) {
    case CurrencyType::HardCurrency:
      return ConstantUtils::Get(GameConstants::HARD_CURRENCY);
    case CurrencyType::SoftCurrency:
      return ConstantUtils::Get(GameConstants::SOFT_CURRENCY);
    case CurrencyType::ArenaCurrency:
      return ConstantUtils::Get(GameConstants::PVP_CURRENCY);
    case CurrencyType::EnergyCurrency:
      return ConstantUtils::Get(GameConstants::ENERGY_CURRENCY);
    default:
      return {};
  }
}

CurrencyType GetType(std::string_view uid) {
  if (uid.empty()) return CurrencyType::None;
  for (const CurrencyType type :
       {CurrencyType::HardCurrency, CurrencyType::SoftCurrency, CurrencyType::ArenaCurrency}) {
    if (uid == GetUid(type)) return type;
  }
  const auto codes =
      Pellix::StringUtils::StringToList(ConstantUtils::Get(GameConstants::CODE_CURRENCIES), ",");
  const bool is_code = std::find(codes.begin(), codes.end(), uid) != codes.end();
  return is_code ? CurrencyType::CodeCurrency : CurrencyType::None;
}

int32_t GetHardCurrcencyCostForSoftCurrency(int32_t amount) {
  const auto get = [](const Constant<int32_t>& constant, int32_t min) {
    return static_cast<float>(std::max(ConstantUtils::Get(constant), min));
  };
  const float divisor = get(GameConstants::SOFT_TO_PREMIUM_CURRENCY_DIV, 1);
  const double factor = get(GameConstants::SOFT_TO_PREMIUM_CURRENCY_MULT, 0) / divisor;
  const double exponent = get(GameConstants::SOFT_TO_PREMIUM_CURRENCY_EXPO, 0) / divisor;
  const double price = std::ceil(factor * std::pow(std::max(amount, 1), exponent));
  return std::max(Portway::SharedUtils::Saturate(Pellix::Numbers::ToInt64(price)), 1);
}

int32_t GetHardCurrcencyCostForEnergyCurrency(int32_t amount) {
  return MultiplySaturated(amount, ConstantUtils::Get(GameConstants::HEAL_HARD_COST));
}

}  // namespace CurrencyUtils
}  // namespace Vantor::TarvoShared
