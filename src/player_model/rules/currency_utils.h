#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/text/enum_table.h"

namespace Vantor::TarvoShared {

/// Players know these as amethyst, pennies, ribbons, broth and tokens. Statistics call the first
/// four crystals, credits, medals and vitagel.
PELLIX_ENUM(CurrencyType, HardCurrency, SoftCurrency, ArenaCurrency, EnergyCurrency,
            CodeCurrency = 5, None);

namespace CurrencyUtils {

/// The currency's item; empty for `CodeCurrency`, which has several, and for `None`.
std::string_view GetUid(CurrencyType type);
/// `None` also for energy, which shops don't treat as money.
CurrencyType GetType(std::string_view uid);
std::vector<std::string> GetCodeCurrencies();
/// All items of the type currency, including energy and experience.
std::vector<std::string_view> GetAllCurrencyUids();

// These return what `amount` of another currency costs in hard currency.
int32_t GetHardCurrcencyCostForSoftCurrency(int32_t amount);
/// The price at the given rates: `amount` ^ (`expo` / `div`) * `mult` / `div`, rounded up, but at
/// least 1.
int32_t GetHardCurrencyCostForSoftCurrency(int32_t amount, int32_t expo, int32_t mult, int32_t div);
/// Like `GetHardCurrencyCostForSoftCurrency`, but the price may be 0.
int32_t GetRawHardCurrencyCostForSoftCurrency(int32_t amount, int32_t expo, int32_t mult,
                                              int32_t div);
int32_t GetHardCurrcencyCostForEnergyCurrency(int32_t amount);

}  // namespace CurrencyUtils
}  // namespace Vantor::TarvoShared
