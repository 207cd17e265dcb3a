#pragma once

#include <string>
#include <string_view>

#include "player_model/rules/currency_utils.h"

namespace Vantor {

/// Times and prices as players read them. Seconds below 0 count as 0.
namespace StringFormatUtils {

/// As days and hours, hours and minutes, or minutes and seconds; the smaller unit is rounded.
std::string FormatTimeLeft(int seconds);
/// The time left until `time`, which is in milliseconds since 1970 on the account's clock.
std::string FormatTimeUntil(int64_t time);
std::string FormatTimeUsed(int seconds);
/// "×1,000", for the number beside an item's icon.
std::string FormatAmount(int64_t amount);
/// "4,060/10,000", for an amount and its maximum or price.
std::string FormatShare(int64_t part, int64_t whole);
/// The cost without its fraction; empty for energy and for an invalid currency.
std::string FormatCost(TarvoShared::CurrencyType currency, float cost);
std::string FormatCost(std::string_view currency_uid, float cost);

}  // namespace StringFormatUtils

namespace LangUtils {

/// Empty for a tag without a name.
std::string GetTagDisplayIfItExists(std::string_view tag_id);
std::string GetCharacterAndDescription(std::string_view character_uid);

}  // namespace LangUtils

}  // namespace Vantor
