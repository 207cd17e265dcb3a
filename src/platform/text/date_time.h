#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace Pellix::inline Platform {

/// A date and time of the Gregorian calendar: ticks of 100 ns since the start of year 1. It has no
/// time zone.
class DateTime {
 public:
  static constexpr int64_t TICKS_PER_MILLISECOND = 10'000;
  static constexpr int64_t TICKS_PER_SECOND = 1000 * TICKS_PER_MILLISECOND;
  static constexpr int64_t TICKS_PER_DAY = 86'400 * TICKS_PER_SECOND;

  constexpr DateTime() = default;
  explicit constexpr DateTime(int64_t ticks) : ticks_(ticks) {}
  /// Month and day count from 1. Throws `ArgumentException` if there is no such day.
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

  static DateTime FromUnixMilliseconds(int64_t milliseconds);
  static DateTime FromUnixSeconds(int64_t seconds) { return FromUnixMilliseconds(seconds * 1000); }

  int GetYear() const;
  int GetMonth() const;
  int GetDay() const;
  int GetHour() const;
  int GetMinute() const;
  int GetSecond() const;
  int GetMillisecond() const;
  constexpr int64_t GetTicks() const { return ticks_; }

  // Fractions are cut toward zero.
  int64_t ToUnixMilliseconds() const;
  int64_t ToUnixSeconds() const { return ToUnixMilliseconds() / 1000; }

  constexpr DateTime AddTicks(int64_t ticks) const { return DateTime(ticks_ + ticks); }
  constexpr DateTime AddSeconds(int64_t seconds) const {
    return AddTicks(seconds * TICKS_PER_SECOND);
  }
  constexpr DateTime AddDays(int64_t days) const { return AddTicks(days * TICKS_PER_DAY); }
  /// If the new month is too short, gives its last day.
  DateTime AddMonths(int months) const;

  /// The letters y, M, d, H, m, s and f (milliseconds) stand for parts of the date, with at least
  /// as many digits as there are letters; all else is copied. "g" alone means "MM/dd/yyyy HH:mm".
  std::string Format(std::string_view pattern) const;

  friend constexpr auto operator<=>(DateTime, DateTime) = default;

 private:
  int64_t ticks_ = 0;
};

}  // namespace Pellix::inline Platform
