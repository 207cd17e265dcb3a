#pragma once

#include <cstdint>

#include "platform/date_time.h"

namespace Corvane::Tarvo::inline Common::inline Util {

/// Dates and times as the backend counts them: from 1970 on, UTC. Fractions are cut toward zero.
class TimeUtils {
 public:
  static int64_t GetTimeInSeconds(Pellix::DateTime time) { return time.ToUnixSeconds(); }
  static int64_t GetTimeInMilliseconds(Pellix::DateTime time) { return time.ToUnixMilliseconds(); }

  // Counts outside the years 1 to 9999 throw an `ArgumentException`.
  static Pellix::DateTime SecToDateTime(int64_t seconds);
  static Pellix::DateTime MsToDateTime(int64_t milliseconds);
};

}  // namespace Corvane::Tarvo::inline Common::inline Util
