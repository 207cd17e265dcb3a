#include "player_model/rules/reward_times.h"

#include <algorithm>
#include <vector>

#include "core/utils/string_utils.h"
#include "platform/format.h"
#include "player_model/context/shared_context.h"
#include "player_model/rules/date_time_utils.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared::RewardUtils {

using namespace DateTimeUtils;
using Pellix::StringUtils;

static int64_t GetTimeOfDay(std::string_view text, int64_t day_start) {
  const StringUtils::List parts = StringUtils::StringToList(text, ":");
  if (parts.size() != 2) return 0;
  return day_start + Portway::SharedUtils::Parse(parts[0]) * ONE_HOUR_MS +
         Portway::SharedUtils::Parse(parts[1]) * ONE_MINUTE_MS;
}

/// On the player's day that `time` is part of, in the schedule's order.
static std::vector<int64_t> GetTimestamps(const Schedule& schedule, int64_t time,
                                          double time_zone_offset) {
  const std::string_view text = ConstantUtils::Get(schedule);
  std::vector<int64_t> times;
  if (text.empty()) return times;
  const int64_t day_start = GetDateAtBeginningOfDay(time, time_zone_offset);
  for (const std::string& part : StringUtils::StringToList(text, ",")) {
    times.push_back(GetTimeOfDay(part, day_start));
  }
  return times;
}

int64_t GetEligibleRewardTimestamp(const Schedule& schedule, int64_t last_time,
                                   double time_zone_offset) {
  const int64_t now = ContextLocator::GetContext().Time;
  for (const int64_t time : GetTimestamps(schedule, now, time_zone_offset)) {
    if (time > 0 && time > last_time && time <= now) return time;
  }
  return 0;
}

bool IsDailyCrateEligible(int64_t last_time, double time_zone_offset) {
  return GetEligibleRewardTimestamp(GameConstants::DAILY_CRATE_REWARD_TIMES, last_time,
                                    time_zone_offset) > 0;
}

int64_t GetNextRewardTimestamp(const Schedule& schedule, double time_zone_offset) {
  const int64_t now = ContextLocator::GetContext().Time;
  const std::vector<int64_t> today = GetTimestamps(schedule, now, time_zone_offset);
  if (today.empty()) return now;
  for (const int64_t time : today) {
    if (time > 0 && time > now) return time;
  }
  return GetTimestamps(schedule, now + ONE_DAY_MS, time_zone_offset).front();
}

int64_t GetNextDailyCrateRewardTime(double time_zone_offset) {
  return GetNextRewardTimestamp(GameConstants::DAILY_CRATE_REWARD_TIMES, time_zone_offset);
}

int64_t GetNextRewardRefreshTime(double time_zone_offset) {
  const int64_t now = ContextLocator::GetContext().Time;
  std::vector<int64_t> times =
      GetTimestamps(GameConstants::REWARD_READINESS_RESET_TIMES, now, time_zone_offset);
  std::sort(times.begin(), times.end());
  times.erase(times.begin(), std::upper_bound(times.begin(), times.end(), 0));
  if (times.empty()) return 0;
  const auto next = std::lower_bound(times.begin(), times.end(), now);
  return next == times.end() ? times.front() + ONE_DAY_MS : *next;
}

bool CanGrantDailyLoginRewards(int64_t last_time, double time_zone_offset) {
  const int64_t today =
      GetDateAtBeginningOfDay(ContextLocator::GetContext().Time, time_zone_offset);
  return today > 0 && last_time < today;
}

std::string ConstructWeeklyRewardUid(int32_t consecutive_logins) {
  const int32_t day = consecutive_logins % 7;
  return Pellix::Format("reward_weekly_{0}", day == 0 ? 7 : day);
}

std::string ConstructMonthlyRewardUid(int32_t month, int32_t login_days) {
  const auto pad = [](int32_t number) {
    return (number >= 1 && number <= 9 ? "0" : "") + std::to_string(number);
  };
  return "reward_monthly_" + pad(month + 1) + "_" + pad(login_days);
}

}  // namespace Vantor::TarvoShared::RewardUtils
