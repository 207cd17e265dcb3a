#pragma once

#include <cstdint>

#include "platform/text/date_time.h"

namespace Corvane::Tarvo::inline Json {
struct JsonValue;
}

namespace Corvane::Tarvo::inline Common::inline Util {

/// Dates and times as the backend counts them: from 1970 on, UTC. Fractions are cut toward zero.
class TimeUtils {
 public:
  static constexpr Pellix::DateTime EPOCH{621'355'968'000'000'000};
  static constexpr int SEC_PER_MINUTES = 60;
  static constexpr int MIN_PER_HOUR = 60;
  static constexpr int SEC_PER_HOUR = SEC_PER_MINUTES * MIN_PER_HOUR;

  static int64_t GetTimeInSeconds(Pellix::DateTime time) { return time.ToUnixSeconds(); }
  static int64_t GetTimeInMilliseconds(Pellix::DateTime time) { return time.ToUnixMilliseconds(); }

  // Times outside the years 1 to 9999 throw an `ArgumentException`.
  static Pellix::DateTime SecToDateTime(int64_t seconds);
  static Pellix::DateTime MsToDateTime(int64_t milliseconds);
  // These also throw for a value that is neither an integer nor the text of one.
  static Pellix::DateTime SecToDateTime(const JsonValue& seconds);
  static Pellix::DateTime MsToDateTime(const JsonValue& milliseconds);
};

}  // namespace Corvane::Tarvo::inline Common::inline Util
