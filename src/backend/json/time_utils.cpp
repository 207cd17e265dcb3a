/*
 * Converts counts of seconds or milliseconds since 1970 to `DateTime`, refusing those outside the
 * years 1 to 9999. The overloads for `JsonValue` first get an integer from `ToCount` and then go
 * through the same range checks.
 */
#include "backend/json/time_utils.h"

#include "backend/json/json_value.h"
#include "platform/math/numbers.h"
#include "platform/system/exception.h"
#include "platform/text/format.h"

namespace Corvane::Tarvo::inline Common::inline Util {

using Pellix::ArgumentException;
using Pellix::DateTime;
using Pellix::Numbers;

namespace {

const int64_t kFirstMillisecond = DateTime().ToUnixMilliseconds();
// The constructor takes whole seconds, so 999 is added to admit the rest of the last second.
const int64_t kLastMillisecond = DateTime(9999, 12, 31, 23, 59, 59).ToUnixMilliseconds() + 999;

int64_t ToCount(const JsonValue& value) {
  if (const auto* count = std::get_if<int64_t>(&value)) return *count;
  if (value.GetKind() == JsonKind::Null) {
    throw ArgumentException("Can't convert object to DateTime if object is null.");
  }
  const auto* text = std::get_if<std::string>(&value);
  // Reached by whatever is neither integer, null nor text.
  if (!text) throw ArgumentException("Don't know how to convert this object to a DateTime");
  int64_t count = 0;
  if (Numbers::ParseInt64(*text, count) != Numbers::ParseResult::Ok) {
    throw ArgumentException("An integer is expected.");
  }
  return count;
}

}  // namespace

DateTime TimeUtils::SecToDateTime(int64_t seconds) {
  // Dividing cuts the added 999 off again: 253402300799999 becomes 253402300799. The lower limit
  // is a whole second, so cutting toward zero doesn't move it.
  if (seconds < kFirstMillisecond / 1000 || seconds > kLastMillisecond / 1000) {
    throw ArgumentException(Pellix::Format("Unable to convert {0} seconds to DateTime.", seconds));
  }
  return DateTime::FromUnixSeconds(seconds);
}

DateTime TimeUtils::MsToDateTime(int64_t milliseconds) {
  if (milliseconds < kFirstMillisecond || milliseconds > kLastMillisecond) {
    throw ArgumentException(
        Pellix::Format("Unable to convert {0} milliseconds to DateTime.", milliseconds));
  }
  return DateTime::FromUnixMilliseconds(milliseconds);
}

DateTime TimeUtils::SecToDateTime(const JsonValue& seconds) {
  return SecToDateTime(ToCount(seconds));
}

DateTime TimeUtils::MsToDateTime(const JsonValue& milliseconds) {
  return MsToDateTime(ToCount(milliseconds));
}

}  // namespace Corvane::Tarvo::inline Common::inline Util
