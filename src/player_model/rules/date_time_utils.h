#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "shared_support/calendar.h"

namespace Vantor::TarvoShared::DateTimeUtils {

// Times are milliseconds since 1970, and time zones are hours east of UTC. "Now" is the context's
// time. Texts are dates as content writes them; malformed ones throw `ArgumentException` or
// `NumberException`.

constexpr int64_t ONE_SECOND_MS = 1000;
constexpr int64_t ONE_MINUTE_MS = 60 * ONE_SECOND_MS;
constexpr int64_t ONE_HOUR_MS = 60 * ONE_MINUTE_MS;
constexpr int64_t ONE_DAY_MS = 24 * ONE_HOUR_MS;
constexpr int64_t ONE_WEEK_MS = 7 * ONE_DAY_MS;
constexpr int64_t ONE_YEAR_MS = 365 * ONE_DAY_MS;

Portway::Calendar GetCalendarFromDate(Pellix::DateTime date, double time_zone_offset);
/// 0 for an invalid month or year. `month` counts from 0.
int32_t GetMonthTotalDays(int32_t month, int32_t year);

/// When the player's day began, cut to whole seconds.
int64_t GetDateAtBeginningOfDay(int64_t time, double time_zone_offset);
/// The time at which the player's clock shows this full hour. `month` counts from 0.
int64_t GetDateAtBeginningOfDay(int32_t year, int32_t month, int32_t day_of_month, int32_t hour,
                                double time_zone_offset);
int32_t GetSecondsTillMidnight(int64_t time, double time_zone_offset);
/// How long ago `since` was; below 0 if it lies in the future. Wraps on overflow.
int64_t GetElapsed(int64_t since);
/// Whole seconds; 0 if `end` comes first.
int32_t GetDurationInSeconds(int64_t start, int64_t end);

/// The time of a date in content, cut to whole seconds.
int64_t ParseTime(std::string_view text);
/// Also true for an empty text.
bool IsTimePast(std::string_view text);

/// The time left until `end`; -1 before `start` and after `end`, and if `start` or `end` is
/// missing.
int64_t GetTimeRemainingWithinDuration(int64_t start, int64_t end);
int64_t GetTimeRemainingWithinDuration(std::optional<std::string_view> start,
                                       std::optional<std::string_view> end);

}  // namespace Vantor::TarvoShared::DateTimeUtils
