/*
 * Does the date arithmetic of the rules on plain millisecond counts. Time zone offsets are applied
 * by shifting the time, finding the boundary there and returning to UTC. Parsed content dates are
 * kept in a cache per thread, and the checks against the current time build on them.
 */
#include "player_model/rules/date_time_utils.h"

#include <algorithm>
#include <iterator>
#include <limits>

#include "core/collections/text_map.h"
#include "platform/math/numbers.h"
#include "player_model/context/shared_context.h"
#include "shared_support/dates.h"

namespace Vantor::TarvoShared::DateTimeUtils {

using Portway::Calendar;
using Portway::SharedUtils::ParseDate;
using Portway::SharedUtils::ParseEpoch;

// Offsets and durations are cut to this limit, so that the conversions to 32 bits can't overflow.
static constexpr int64_t kMaxInt = std::numeric_limits<int32_t>::max();

static int32_t ToMilliseconds(double time_zone_offset) {
  return static_cast<int32_t>(
      std::clamp(Pellix::Numbers::ToInt64(time_zone_offset * ONE_HOUR_MS), -kMaxInt, kMaxInt));
}

Calendar GetCalendarFromDate(Pellix::DateTime date, double time_zone_offset) {
  Calendar calendar(ToMilliseconds(time_zone_offset));
  calendar.SetTime(date);
  return calendar;
}

int32_t GetMonthTotalDays(int32_t month, int32_t year) {
  constexpr int32_t kDays[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
  if (month < 0 || month >= std::ssize(kDays) || year < 0) return 0;
  // 2000 is a leap year, but 1900 is not.
  const bool is_leap_year = year % 4 == 0 && (year % 100 != 0 || year % 400 == 0);
  return month == 1 && is_leap_year ? 29 : kDays[month];
}

int64_t GetDateAtBeginningOfDay(int64_t time, double time_zone_offset) {
  const int64_t local = time + ToMilliseconds(time_zone_offset);
  // The second remainder keeps the result positive for times before 1970. At 01:00 UTC with an
  // offset of -2, the local time is 23:00 on the day before, so the day began 23 hours ago, at
  // 02:00 UTC.
  const int64_t since_midnight = (local % ONE_DAY_MS + ONE_DAY_MS) % ONE_DAY_MS;
  return (time - since_midnight) / ONE_SECOND_MS * ONE_SECOND_MS;
}

int64_t GetDateAtBeginningOfDay(int32_t year, int32_t month, int32_t day_of_month, int32_t hour,
                                double time_zone_offset) {
  // Starting from time 0 leaves the minutes, seconds and milliseconds, which are not set below, at
  // 0.
  Calendar utc = GetCalendarFromDate(Portway::SharedUtils::DateFromMilliseconds(0), 0);
  utc.Set(Calendar::Year, year);
  utc.Set(Calendar::Month, month);
  utc.Set(Calendar::DayOfMonth, day_of_month);
  utc.Set(Calendar::HourOfDay, hour);
  // The fields were read as UTC, so the offset is taken off: midnight at +2 is 22:00 UTC on the
  // day before.
  return Portway::DateTimeExtensions::GetTime(utc.GetTime()) - ToMilliseconds(time_zone_offset);
}

int32_t GetSecondsTillMidnight(int64_t time, double time_zone_offset) {
  // The time is cut to whole seconds like the beginning of the day. Half a second before midnight
  // thus counts as 1 second, not 0.
  return GetDurationInSeconds(time / ONE_SECOND_MS * ONE_SECOND_MS,
                              GetDateAtBeginningOfDay(time, time_zone_offset) + ONE_DAY_MS);
}

int64_t GetElapsed(int64_t since) {
  // Unsigned subtraction wraps, whereas signed overflow would be undefined.
  return static_cast<int64_t>(static_cast<uint64_t>(GetNow()) - static_cast<uint64_t>(since));
}

int32_t GetDurationInSeconds(int64_t start, int64_t end) {
  if (end <= start) return 0;
  const uint64_t duration = static_cast<uint64_t>(end) - static_cast<uint64_t>(start);
  return static_cast<int32_t>(std::min<uint64_t>(duration / ONE_SECOND_MS, kMaxInt));
}

int64_t ParseTime(std::string_view text) {
  // Rules ask again and again for the same few dates of the content.
  static thread_local Pellix::TextMap<int64_t> known;
  const auto found = known.find(text);
  if (found != known.end()) return found->second;
  // A malformed text throws here, before anything is stored, so it is parsed again on each call.
  const int64_t time = Portway::DateTimeExtensions::GetTime(ParseDate(text));
  constexpr size_t kEnough = 10'000;
  if (known.size() >= kEnough) known.clear();
  known.emplace(text, time);
  return time;
}

// A date equal to now is not past yet.
bool IsTimePast(std::string_view text) { return text.empty() || ParseTime(text) < GetNow(); }

int64_t GetTimeRemainingWithinDuration(int64_t start, int64_t end) {
  const int64_t now = GetNow();
  // Both ends belong to the span, so 0 means that `end` is right now, while -1 means outside.
  return start <= 0 || end <= 0 || now < start || now > end ? -1 : end - now;
}

int64_t GetTimeRemainingWithinDuration(std::optional<std::string_view> start,
                                       std::optional<std::string_view> end) {
  return GetTimeRemainingWithinDuration(ParseEpoch(start), ParseEpoch(end));
}

}  // namespace Vantor::TarvoShared::DateTimeUtils
