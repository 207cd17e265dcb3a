/*
 * Turns durations, amounts and prices into localized text. Each function does its arithmetic and
 * clamping first, then passes the numbers to a format string of `Lang`, which decides on wording
 * and order. The `LangUtils` functions build string ids from a content id instead.
 */
#include "ui/widgets/string_format_utils.h"

#include <algorithm>

#include "content/lang.h"
#include "content/string_id.h"
#include "core/host/service.h"
#include "core/vantor.h"
#include "platform/math/numbers.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/rules/date_time_utils.h"

namespace Vantor {

std::string StringFormatUtils::FormatTimeLeft(int seconds) {
  constexpr int64_t kMinute = 60;
  constexpr int64_t kHour = 60 * kMinute;
  constexpr int64_t kDay = 24 * kHour;
  const Lang& lang = Service::GetLang();
  const int64_t left = std::max(seconds, 0);
  if (left >= kDay) {
    // Rounds to whole hours before splitting, so that the carry reaches the days: 172,799 seconds
    // become 48 hours, shown as 2 days 0 hours, not 1 day 24 hours.
    const int64_t hours = (left + kHour / 2) / kHour;
    return lang.Get(StringId::DAY_HOURS_FORMAT, hours / 24, hours % 24);
  }
  if (left >= kHour) {
    // The same with minutes: 7,199 seconds give 120 minutes, so 2 hours 0 minutes. Just below a
    // day, 86,399 seconds give 24 hours 0 minutes.
    const int64_t minutes = (left + kMinute / 2) / kMinute;
    return lang.Get(StringId::HOURS_MINUTES_FORMAT, minutes / 60, minutes % 60);
  }
  return lang.Get(StringId::MINUTES_SECONDS_FORMAT, left / kMinute, left % kMinute);
}

std::string StringFormatUtils::FormatTimeUntil(int64_t time) {
  return FormatTimeLeft(
      TarvoShared::DateTimeUtils::GetDurationInSeconds(PlayerMetaUtils::GetTime(), time));
}

std::string StringFormatUtils::FormatTimeUsed(int seconds) {
  const Lang& lang = Service::GetLang();
  // Negative values end up here as well and show as 0. From 60 on, nothing is rounded: 75 gives 1
  // minute 15 seconds.
  if (seconds < 60) return lang.Get(StringId::SECONDS_FORMAT, std::max(seconds, 0));
  return lang.Get(StringId::MINUTES_SECONDS_FORMAT, seconds / 60, seconds % 60);
}

std::string StringFormatUtils::FormatAmount(int64_t amount) {
  const Lang& lang = Service::GetLang();
  return lang.Get(StringId::NUMBER_COUNT_FORMAT, lang.InjectNumericCommas(amount));
}

std::string StringFormatUtils::FormatShare(int64_t part, int64_t whole) {
  const Lang& lang = Service::GetLang();
  return lang.Get(StringId::FRACTION_FORMAT, lang.InjectNumericCommas(part),
                  lang.InjectNumericCommas(whole));
}

std::string StringFormatUtils::FormatCost(TarvoShared::CurrencyType currency, float cost) {
  using enum TarvoShared::CurrencyType;
  if (currency == EnergyCurrency || currency == None) return "";
  return Service::GetLang().InjectNumericCommas(Numbers::ToInt32(cost));
}

std::string StringFormatUtils::FormatCost(std::string_view currency_uid, float cost) {
  return FormatCost(TarvoShared::CurrencyUtils::GetType(currency_uid), cost);
}

std::string LangUtils::GetTagDisplayIfItExists(std::string_view tag_id) {
  // A missing name is expected here, hence the optional lookup.
  return std::string(Service::GetLang().GetOptional(Format("{0}_name", tag_id)).value_or(""));
}

std::string LangUtils::GetCharacterAndDescription(std::string_view character_uid) {
  const Lang& lang = Service::GetLang();
  return lang.Get(StringId::NAME_AND_DESCRIPTION_FORMAT,
                  lang.Get(Format("name_{0}", character_uid)),
                  lang.Get(Format("description_{0}", character_uid)));
}

}  // namespace Vantor
