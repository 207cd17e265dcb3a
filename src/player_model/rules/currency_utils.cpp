/*
 * Maps currency types to the item uids that content names in its constants and back, and prices
 * other currencies in hard currency. The soft currency price follows a power curve whose rates are
 * integers over a common divisor; the energy price is linear. Results that exceed the integer
 * range are saturated.
 */
#include "player_model/rules/currency_utils.h"

#include <algorithm>
#include <cmath>

#include "content/content_database.h"
#include "content/schema/economy_sheets.h"
#include "platform/math/numbers.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/shared_context.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared::CurrencyUtils {

using Portway::SharedUtils::MultiplySaturated;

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
  // Energy is left out on purpose, so its uid falls through to the code currencies and normally
  // ends as `None`. `GetUid` and `GetType` are therefore not inverse for it.
  for (const CurrencyType type :
       {CurrencyType::HardCurrency, CurrencyType::SoftCurrency, CurrencyType::ArenaCurrency}) {
    if (uid == GetUid(type)) return type;
  }
  const std::vector<std::string> codes = GetCodeCurrencies();
  const bool is_code = std::find(codes.begin(), codes.end(), uid) != codes.end();
  return is_code ? CurrencyType::CodeCurrency : CurrencyType::None;
}

std::vector<std::string> GetCodeCurrencies() {
  return ConstantUtils::GetList(GameConstants::CODE_CURRENCIES);
}

std::vector<std::string_view> GetAllCurrencyUids() {
  // The result holds views, which don't own their text.
  const std::string_view type = ConstantUtils::Get(GameConstants::ITEM_TYPE_CURRENCY);
  std::vector<std::string_view> uids;
  for (const Pellix::Row& row : GetContent().GetRows(SheetId::InventoryItems)) {
    if (row.GetString(InventoryItemsColumnId::Type) == type) uids.push_back(row.GetUid());
  }
  return uids;
}

int32_t GetHardCurrcencyCostForSoftCurrency(int32_t amount) {
  using namespace GameConstants;
  return GetHardCurrencyCostForSoftCurrency(amount,
                                            ConstantUtils::GetPrice(SOFT_TO_PREMIUM_CURRENCY_EXPO),
                                            ConstantUtils::GetPrice(SOFT_TO_PREMIUM_CURRENCY_MULT),
                                            ConstantUtils::Get(SOFT_TO_PREMIUM_CURRENCY_DIV));
}

int32_t GetHardCurrencyCostForSoftCurrency(int32_t amount, int32_t expo, int32_t mult,
                                           int32_t div) {
  // The raw price is 0 only if `mult` is 0 or less, since the power is at least 1 and fractions
  // are rounded up.
  return std::max(GetRawHardCurrencyCostForSoftCurrency(amount, expo, mult, div), 1);
}

int32_t GetRawHardCurrencyCostForSoftCurrency(int32_t amount, int32_t expo, int32_t mult,
                                              int32_t div) {
  // Both rates share this divisor, and at least 1 keeps the division defined. With `expo` 50,
  // `mult` 200 and `div` 100, an amount of 100 costs 2 * 100 ^ 0.5 = 20, and 101 costs 20.1,
  // rounded up to 21.
  const auto divisor = static_cast<float>(std::max(div, 1));
  const double factor = static_cast<float>(std::max(mult, 0)) / divisor;
  const double exponent = static_cast<float>(std::max(expo, 0)) / divisor;
  // An amount of 0 or less is priced like 1.
  const double price = std::ceil(factor * std::pow(std::max(amount, 1), exponent));
  return Portway::SharedUtils::Saturate(Pellix::Numbers::ToInt64(price));
}

int32_t GetHardCurrcencyCostForEnergyCurrency(int32_t amount) {
  return MultiplySaturated(amount, ConstantUtils::GetPrice(GameConstants::HEAL_HARD_COST));
}

}  // namespace Vantor::TarvoShared::CurrencyUtils
