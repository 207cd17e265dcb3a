#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/text/enum_table.h"

namespace Vantor::TarvoShared {

/// Players read amethyst, pennies, ribbons, broth and tokens. Statistics and the ids of texts call
/// the first four crystals, credits, medals and vitagel.
PELLIX_ENUM(CurrencyType, HardCurrency, SoftCurrency, ArenaCurrency, EnergyCurrency,
            CodeCurrency = 5, None);

namespace CurrencyUtils {

/// The item; empty for tokens, of which there are several, and for none.
std::string_view GetUid(CurrencyType type);
/// `None` also for energy, which shops don't treat as money.
CurrencyType GetType(std::string_view uid);
std::vector<std::string> GetCodeCurrencies();
/// All items of that type, whatever they pay for.
std::vector<std::string_view> GetAllCurrencyUids();

// The price of `amount` in hard currency.
int32_t GetHardCurrcencyCostForSoftCurrency(int32_t amount);
/// The same for other terms: it costs `mult` / `div` times its power by `expo` / `div`, at least 1.
int32_t GetHardCurrencyCostForSoftCurrency(int32_t amount, int32_t expo, int32_t mult, int32_t div);
/// The same, but it may cost nothing.
int32_t GetRawHardCurrencyCostForSoftCurrency(int32_t amount, int32_t expo, int32_t mult,
                                              int32_t div);
int32_t GetHardCurrcencyCostForEnergyCurrency(int32_t amount);

}  // namespace CurrencyUtils
}  // namespace Vantor::TarvoShared
