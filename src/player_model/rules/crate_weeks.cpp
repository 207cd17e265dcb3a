/*
 * Finds the crate week around a time from the weekday and hour that content sets for its start and
 * for the opening of crates. Both settings become offsets from Monday, and the bounds follow by
 * arithmetic modulo one week, counted from a known Monday.
 */
#include "player_model/rules/crate_weeks.h"

#include <string_view>

#include "core/utils/string_utils.h"
#include "platform/math/numbers.h"
#include "platform/system/exception.h"
#include "player_model/context/game_constants.h"
#include "player_model/rules/date_time_utils.h"

namespace Vantor::TarvoShared {

using Pellix::Numbers;

/// Milliseconds since the start of Monday. `day` is 1 for Monday; `time` is like "04:00".
static int64_t GetTimeOfWeek(int32_t day, std::string_view time) {
  const auto parts = Pellix::StringUtils::StringToList(time, ":");
  int32_t hour = 0;
  int32_t minute = 0;
  if (parts.size() != 2 || Numbers::ParseInt32(parts[0], hour) != Numbers::ParseResult::Ok ||
      Numbers::ParseInt32(parts[1], minute) != Numbers::ParseResult::Ok) {
    throw Pellix::Exception("The content does not tell when the week of alliances begins");
  }
  return (day - 1) * DateTimeUtils::ONE_DAY_MS + hour * DateTimeUtils::ONE_HOUR_MS +
         minute * DateTimeUtils::ONE_MINUTE_MS;
}

CrateWeek GetCrateWeek(int64_t time) {
  using namespace GameConstants;
  constexpr int64_t kFirstMonday = 4 * DateTimeUtils::ONE_DAY_MS;  // 5 January 1970
  constexpr int64_t kWeek = DateTimeUtils::ONE_WEEK_MS;
  const int64_t start = GetTimeOfWeek(ConstantUtils::Get(ALLIANCE_CRATE_START_CUMULATE_DAY),
                                      ConstantUtils::Get(ALLIANCE_CRATE_START_TIME));
  const int64_t collection = GetTimeOfWeek(ConstantUtils::Get(ALLIANCE_CRATE_START_COLLECT_DAY),
                                           ConstantUtils::Get(ALLIANCE_CRATE_COLLECT_START_TIME));
  // A remainder takes the sign of the dividend, so a week is added and the remainder taken again.
  // One hour before the first start gives -1 hour, which becomes 167 hours: that time still
  // belongs to the week before.
  const int64_t into_week = ((time - kFirstMonday - start) % kWeek + kWeek) % kWeek;
  const int64_t begun = time - into_week;
  // Collection on an earlier weekday than the start wraps around: start on Tuesday and collection
  // on Monday at the same hour are 6 days apart, not -1.
  return {begun, begun + ((collection - start) % kWeek + kWeek) % kWeek, begun + kWeek};
}

}  // namespace Vantor::TarvoShared
