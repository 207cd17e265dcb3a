/*
 * Converts between a count of ticks and calendar fields, with the calendar arithmetic left to
 * `std::chrono`. `ToDays` and `ToDate` shift between the library's epoch of 1970 and the first day
 * of year 1, and `TicksOfDay` gives the time within the day. The getters, `AddMonths` and `Format`
 * build on these, so they all split a tick count into day and time in the same way.
 */
#include "platform/text/date_time.h"

#include <algorithm>
#include <chrono>

#include "platform/system/exception.h"

namespace Pellix::inline Platform {

namespace {

using std::chrono::year_month_day;

constexpr int64_t kUnixEpochDays = 719'162;  // From the first day of year 1 to 1970-01-01.

int64_t ToDays(year_month_day date) {
  return std::chrono::sys_days(date).time_since_epoch().count() + kUnixEpochDays;
}

// Division cuts toward zero, but a day must start at or before its ticks. For -1 tick the quotient
// is 0 and the remainder negative, so the day becomes -1, the one before year 1.
year_month_day ToDate(int64_t ticks) {
  int64_t days = ticks / DateTime::TICKS_PER_DAY;
  if (ticks % DateTime::TICKS_PER_DAY < 0) days--;
  return std::chrono::sys_days(std::chrono::days(days - kUnixEpochDays));
}

// The counterpart of `ToDate` for the time: -1 tick gives the last tick of the previous day, so
// the result is never negative.
int64_t TicksOfDay(int64_t ticks) {
  const int64_t rest = ticks % DateTime::TICKS_PER_DAY;
  return rest < 0 ? rest + DateTime::TICKS_PER_DAY : rest;
}

}  // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second) {
  const year_month_day date{std::chrono::year(year), std::chrono::month(month),
                            std::chrono::day(day)};
  // The library keeps few bits of each part: 257 would pass as 1.
  const bool fits = year >= 1 && year <= 9999 && month >= 1 && month <= 12 && day >= 1 && day <= 31;
  // `fits` guards against values that the narrow fields would wrap, and `date.ok()` against days
  // such as 30 February. Hour, minute and second are not checked but simply added: hour 24 gives
  // midnight of the next day.
  if (!fits || !date.ok()) throw ArgumentException("No such date");
  ticks_ =
      ToDays(date) * TICKS_PER_DAY + (hour * 3600LL + minute * 60LL + second) * TICKS_PER_SECOND;
}

DateTime DateTime::FromUnixMilliseconds(int64_t milliseconds) {
  return DateTime(kUnixEpochDays * TICKS_PER_DAY + milliseconds * TICKS_PER_MILLISECOND);
}

int DateTime::GetYear() const { return static_cast<int>(ToDate(ticks_).year()); }
int DateTime::GetMonth() const {
  return static_cast<int>(static_cast<unsigned>(ToDate(ticks_).month()));
}
int DateTime::GetDay() const {
  return static_cast<int>(static_cast<unsigned>(ToDate(ticks_).day()));
}
int DateTime::GetHour() const {
  return static_cast<int>(TicksOfDay(ticks_) / TICKS_PER_SECOND / 3600);
}
int DateTime::GetMinute() const {
  return static_cast<int>(TicksOfDay(ticks_) / TICKS_PER_SECOND / 60 % 60);
}
int DateTime::GetSecond() const {
  return static_cast<int>(TicksOfDay(ticks_) / TICKS_PER_SECOND % 60);
}
int DateTime::GetMillisecond() const {
  return static_cast<int>(TicksOfDay(ticks_) / TICKS_PER_MILLISECOND % 1000);
}

int64_t DateTime::ToUnixMilliseconds() const {
  return (ticks_ - kUnixEpochDays * TICKS_PER_DAY) / TICKS_PER_MILLISECOND;
}

// Adding months keeps the day number even where the new month lacks it: 2024-01-31 plus 1 is first
// 31 February, then cut to the 29th. The time of day stays, and `months` may be negative.
DateTime DateTime::AddMonths(int months) const {
  const year_month_day moved = ToDate(ticks_) + std::chrono::months(months);
  const std::chrono::year_month_day_last last(moved.year(),
                                              std::chrono::month_day_last(moved.month()));
  const year_month_day date{moved.year(), moved.month(), std::min(moved.day(), last.day())};
  return DateTime(ToDays(date) * TICKS_PER_DAY + TicksOfDay(ticks_));
}

// Handles each run of one repeated letter as a unit. Its length is only a minimum: "yyyy" writes
// year 33 as "0033", while "yy" still writes 2024 in full.
std::string DateTime::Format(std::string_view pattern) const {
  if (pattern == "g") pattern = "MM/dd/yyyy HH:mm";
  std::string text;
  for (size_t i = 0; i < pattern.size();) {
    const char letter = pattern[i];
    // A run that reaches the end of the pattern gives `npos`, which is cut to the pattern's size.
    const size_t end = std::min(pattern.find_first_not_of(letter, i), pattern.size());
    const size_t digits = end - i;
    // Moves on before the switch, because the default case continues the loop from there.
    i = end;
    int part = 0;
    switch (letter) {
      case 'y':
        part = GetYear();
        break;
      case 'M':
        part = GetMonth();
        break;
      case 'd':
        part = GetDay();
        break;
      case 'H':
        part = GetHour();
        break;
      case 'm':
        part = GetMinute();
        break;
      case 's':
        part = GetSecond();
        break;
      case 'f':
        part = GetMillisecond();
        break;
      default:
        text.append(digits, letter);
        continue;
    }
    const std::string number = std::to_string(part);
    if (number.size() < digits) text.append(digits - number.size(), '0');
    text += number;
  }
  return text;
}

}  // namespace Pellix::inline Platform
