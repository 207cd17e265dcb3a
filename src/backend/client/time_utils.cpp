#include "backend/client/time_utils.h"

#include "platform/exception.h"
#include "platform/format.h"

namespace Corvane::Tarvo::inline Common::inline Util {

using Pellix::DateTime;

namespace {

const int64_t kFirstMillisecond = DateTime().ToUnixMilliseconds();
const int64_t kLastMillisecond = DateTime(9999, 12, 31, 23, 59, 59).ToUnixMilliseconds() + 999;

}  // namespace

DateTime TimeUtils::SecToDateTime(int64_t seconds) {
  if (seconds < kFirstMillisecond / 1000 || seconds > kLastMillisecond / 1000) {
    throw Pellix::ArgumentException(
        Pellix::Format("Unable to convert {0} seconds to DateTime.", seconds));
  }
  return DateTime::FromUnixSeconds(seconds);
}

DateTime TimeUtils::MsToDateTime(int64_t milliseconds) {
  if (milliseconds < kFirstMillisecond || milliseconds > kLastMillisecond) {
    throw Pellix::ArgumentException(
        Pellix::Format("Unable to convert {0} milliseconds to DateTime.", milliseconds));
  }
  return DateTime::FromUnixMilliseconds(milliseconds);
}

}  // namespace Corvane::Tarvo::inline Common::inline Util
