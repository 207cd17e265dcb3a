#include "player_model/rules/date_time_utils.h"

#include <algorithm>
#include <limits>

#include "platform/numbers.h"
#include "player_model/context/shared_context.h"
#include "shared_support/dates.h"

namespace Vantor::TarvoShared::DateTimeUtils {

using Portway::SharedUtils::ParseDate;
using Portway::SharedUtils::ParseEpoch;

static constexpr int64_t kMaxInt = std::numeric_limits<int32_t>::max();

int64_t GetDateAtBeginningOfDay(int64_t time, double time_zone_offset) {
  const int64_t offset =
      std::clamp(Pellix::Numbers::ToInt64(time_zone_offset * ONE_HOUR_MS), -kMaxInt, kMaxInt);
  const int64_t local = time + offset;
  const int64_t since_midnight = (local % ONE_DAY_MS + ONE_DAY_MS) % ONE_DAY_MS;
  return (time - since_midnight) / ONE_SECOND_MS * ONE_SECOND_MS;
}

int64_t GetElapsed(int64_t since) {
  return static_cast<int64_t>(static_cast<uint64_t>(ContextLocator::GetContext().Time) -
                              static_cast<uint64_t>(since));
}

int32_t GetDurationInSeconds(int64_t start, int64_t end) {
  return static_cast<int32_t>(std::clamp<int64_t>((end - start) / ONE_SECOND_MS, 0, kMaxInt));
}

int64_t ParseTime(std::string_view text) {
  return Portway::DateTimeExtensions::GetTime(ParseDate(text));
}

bool IsTimePast(std::string_view text) {
  return text.empty() || ParseTime(text) < ContextLocator::GetContext().Time;
}

int64_t GetTimeRemainingWithinDuration(int64_t start, int64_t end) {
  const int64_t now = ContextLocator::GetContext().Time;
  return start <= 0 || end <= 0 || now < start || now > end ? -1 : end - now;
}

int64_t GetTimeRemainingWithinDuration(std::optional<std::string_view> start,
                                       std::optional<std::string_view> end) {
  return GetTimeRemainingWithinDuration(ParseEpoch(start), ParseEpoch(end));
}

}  // namespace Vantor::TarvoShared::DateTimeUtils
