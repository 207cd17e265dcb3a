#pragma once

#include <cstdint>

#include "platform/text/date_time.h"

namespace Portway {

/// The date and time at a fixed distance from UTC, part by part. It decides when a player's day
/// begins.
class Calendar {
 public:
  enum Field {
    Millisecond,
    Second,
    Minute,
    HourOfDay,  // 0 to 23.
    DayOfMonth,
    DayOfWeek,  // 0 is Sunday.
    DayOfYear,  // From 1.
    Year,
    Month,  // 0 is January.
  };

  /// In milliseconds east of UTC.
  explicit Calendar(int32_t offset) : offset_(offset) {}

  // In UTC.
  void SetTime(Pellix::DateTime time);
  Pellix::DateTime GetTime() const;

  int64_t Get(Field field) const;
  /// Days that a shorter month lacks become its last. Throws `ArgumentException` when the date
  /// leaves the years 1 to 9999.
  void Add(Field field, int64_t count);
  /// What exceeds the field's range goes over into the next field: April 31 is May 1.
  void Set(Field field, int64_t value) { Add(field, value - Get(field)); }

 private:
  Pellix::DateTime local_;
  int32_t offset_;
};

}  // namespace Portway
