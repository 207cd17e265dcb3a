#pragma once

#include <string>
#include <string_view>

#include "player_model/rules/currency_utils.h"

namespace Vantor {

/// Times and prices as players read them. Seconds below 0 count as 0.
namespace StringFormatUtils {

/// The time in its two largest units, the smaller unit rounded.
std::string FormatTimeLeft(int seconds);
/// `FormatTimeLeft` until `time`, in milliseconds since 1970 on the account's clock.
std::string FormatTimeUntil(int64_t time);
std::string FormatTimeUsed(int seconds);
/// "×1,000", beside the picture of a thing.
std::string FormatAmount(int64_t amount);
/// "4,060/10,000": how much of a whole is there.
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
