/*
 * Turns schedules of times of day into timestamps on the player's own day, then picks the one that
 * is due or comes next. An entry that is not of the form hour:minute becomes 0, which the searches
 * pass over. The rest numbers login rewards by day and builds their uids.
 */
#include "player_model/rules/reward_times.h"

#include <algorithm>
#include <vector>

#include "core/utils/string_utils.h"
#include "platform/text/format.h"
#include "player_model/context/shared_context.h"
#include "player_model/rules/date_time_utils.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared::RewardUtils {

using namespace DateTimeUtils;
using Pellix::StringUtils;
using Portway::Calendar;

// "4:30" gives `day_start` + 4 * 3,600,000 + 30 * 60,000, which is 16,200,000 ms into the day.
static int64_t GetTimeOfDay(std::string_view text, int64_t day_start) {
  const StringUtils::List parts = StringUtils::StringToList(text, ":");
  if (parts.size() != 2) return 0;
  return day_start + Portway::SharedUtils::Parse(parts[0]) * ONE_HOUR_MS +
         Portway::SharedUtils::Parse(parts[1]) * ONE_MINUTE_MS;
}

/// The schedule's times on the player's day that contains `time`, in the schedule's order.
static std::vector<int64_t> GetTimestamps(const Schedule& schedule, int64_t time,
                                          double time_zone_offset) {
  const int64_t day_start = GetDateAtBeginningOfDay(time, time_zone_offset);
  std::vector<int64_t> times;
  for (const std::string& text : ConstantUtils::GetList(schedule)) {
    times.push_back(GetTimeOfDay(text, day_start));
  }
  return times;
}

// The search stops at the first match in the schedule's order. With "4:00,16:00", a `last_time` of
// yesterday and now at 17:00, the result is 4:00, although 16:00 has passed too.
int64_t GetEligibleRewardTimestamp(const Schedule& schedule, int64_t last_time,
                                   double time_zone_offset) {
  const int64_t now = GetNow();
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
  const int64_t now = GetNow();
  const std::vector<int64_t> today = GetTimestamps(schedule, now, time_zone_offset);
  // `front` below needs at least one entry.
  if (today.empty()) return now;
  for (const int64_t time : today) {
    if (time > 0 && time > now) return time;
  }
  // Takes the entry listed first, which is the earliest only if the schedule is in ascending
  // order. With "4:00,16:00" at 17:00, that is 4:00 tomorrow.
  return GetTimestamps(schedule, now + ONE_DAY_MS, time_zone_offset).front();
}

int64_t GetNextDailyCrateRewardTime(double time_zone_offset) {
  return GetNextRewardTimestamp(GameConstants::DAILY_CRATE_REWARD_TIMES, time_zone_offset);
}

int64_t GetNextRewardRefreshTime(double time_zone_offset) {
  return GetRewardRefreshTimeFrom(GetNow(), time_zone_offset);
}

int64_t GetRewardRefreshTimeFrom(int64_t time, double time_zone_offset) {
  std::vector<int64_t> times =
      GetTimestamps(GameConstants::REWARD_READINESS_RESET_TIMES, time, time_zone_offset);
  std::sort(times.begin(), times.end());
  // Malformed entries are 0 and sort to the front, so this drops them before they can be taken for
  // a time.
  times.erase(times.begin(), std::upper_bound(times.begin(), times.end(), 0));
  if (times.empty()) return 0;
  // `lower_bound` also accepts a time equal to `time`. After the day's last time, the earliest one
  // is moved on by a day.
  const auto next = std::lower_bound(times.begin(), times.end(), time);
  return next == times.end() ? times.front() + ONE_DAY_MS : *next;
}

bool CanGrantDailyLoginRewards(int64_t last_time, double time_zone_offset) {
  const int64_t today = GetDateAtBeginningOfDay(GetNow(), time_zone_offset);
  return today > 0 && last_time < today;
}

int64_t GetNextDailyLoginRewardTime(double time_zone_offset) {
  return GetDateAtBeginningOfDay(GetNow(), time_zone_offset) + ONE_DAY_MS;
}

// Counts back from the month's end, so that the last day always gets number 28. In a month of 31
// days, day 31 gives 28 and day 10 gives 7; days 1 to 4 all give 1.
int32_t CalculateMonthlyRewardStartDay(const Calendar& date) {
  const auto get = [&](Calendar::Field field) { return static_cast<int32_t>(date.Get(field)); };
  const int32_t days = GetMonthTotalDays(get(Calendar::Month), get(Calendar::Year));
  return std::max(get(Calendar::DayOfMonth) - days + DAYS_OF_MONTH, 1);
}

int32_t CalculateMonthlyRewardStartDay(const Calendar& install, const Calendar& now,
                                       const Calendar& last_reward, int32_t last_start_day) {
  if (last_start_day == 0) return CalculateMonthlyRewardStartDay(install);
  const bool is_same_month = last_reward.Get(Calendar::Month) == now.Get(Calendar::Month) &&
                             last_reward.Get(Calendar::Year) == now.Get(Calendar::Year);
  return is_same_month ? last_start_day : CalculateMonthlyRewardStartDay(now);
}

// Day 7 leaves the remainder 0 and needs the special case: 7 and 14 give "reward_weekly_7", 8
// gives "reward_weekly_1".
std::string ConstructWeeklyRewardUid(int32_t consecutive_logins) {
  const int32_t day = consecutive_logins % DAYS_IN_A_ROW;
  return Pellix::Format("reward_weekly_{0}", day == 0 ? DAYS_IN_A_ROW : day);
}

// Month 0 and day 5 give "reward_monthly_01_05". A 0 is not padded, so month -1 gives
// "reward_monthly_0_05".
std::string ConstructMonthlyRewardUid(int32_t month, int32_t login_days) {
  const auto pad = [](int32_t number) {
    return (number >= 1 && number <= 9 ? "0" : "") + std::to_string(number);
  };
  return "reward_monthly_" + pad(month + 1) + "_" + pad(login_days);
}

}  // namespace Vantor::TarvoShared::RewardUtils
