#pragma once

#include <cstdint>

#include "platform/text/date_time.h"

namespace Portway {

/// The date and time at a fixed offset from UTC, field by field.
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

  /// `offset`: milliseconds by which the local time is ahead of UTC.
  explicit Calendar(int32_t offset) : offset_(offset) {}

  // In UTC.
  void SetTime(Pellix::DateTime time);
  Pellix::DateTime GetTime() const;

  int64_t Get(Field field) const;
  /// A day that the new month lacks becomes its last day. Throws `ArgumentException` if the date
  /// leaves the years 1 to 9999.
  void Add(Field field, int64_t count);
  /// Values beyond the field's range carry over to the next field: April 31 is May 1.
  void Set(Field field, int64_t value) { Add(field, value - Get(field)); }

 private:
  Pellix::DateTime local_;
  int32_t offset_;
};

}  // namespace Portway
