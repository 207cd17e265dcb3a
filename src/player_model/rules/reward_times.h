#pragma once

#include <cstdint>
#include <string>

#include "player_model/context/game_constants.h"
#include "shared_support/calendar.h"

namespace Vantor::TarvoShared::RewardUtils {

// When rewards are due. A schedule is a constant with times of day, such as "4:00,16:00", in the
// player's time zone. Times are milliseconds since 1970. An hour or minute that is not a
// number throws `NumberException`.

using Schedule = Constant<std::string_view>;

/// The first of today's times that has passed since `last_time`, when the reward was last granted.
/// 0 if there is none; rewards that were due on earlier days are lost.
int64_t GetEligibleRewardTimestamp(const Schedule& schedule, int64_t last_time,
                                   double time_zone_offset);
bool IsDailyCrateEligible(int64_t last_time, double time_zone_offset);

/// The next time on the schedule, if need be tomorrow's first one. Now, if the schedule is empty.
int64_t GetNextRewardTimestamp(const Schedule& schedule, double time_zone_offset);
int64_t GetNextDailyCrateRewardTime(double time_zone_offset);
/// The next time at which characters have rested, which may be now; 0 if there is no schedule.
int64_t GetNextRewardRefreshTime(double time_zone_offset);
/// The first time from `time` on at which characters have rested; 0 if there is no schedule.
int64_t GetRewardRefreshTimeFrom(int64_t time, double time_zone_offset);

/// Whether the player's day has changed since the last login reward.
bool CanGrantDailyLoginRewards(int64_t last_time, double time_zone_offset);
/// When the player's next day begins.
int64_t GetNextDailyLoginRewardTime(double time_zone_offset);

/// Rewards for days in a row restart after this number.
constexpr int32_t DAYS_IN_A_ROW = 7;
/// The number of rewards in a month. Players who begin late in the month skip the first rewards.
constexpr int32_t DAYS_OF_MONTH = 28;
/// The number, from 1, of the monthly reward with which a player begins on this day.
int32_t CalculateMonthlyRewardStartDay(const Portway::Calendar& date);
/// Returns `last_start_day` in the month of `last_reward`, in later months the number for `now`.
/// If `last_start_day` is 0, there was no reward yet: returns the number for `install`.
int32_t CalculateMonthlyRewardStartDay(const Portway::Calendar& install,
                                       const Portway::Calendar& now,
                                       const Portway::Calendar& last_reward,
                                       int32_t last_start_day);
/// The reward for `consecutive_logins` days in a row; it repeats each week.
std::string ConstructWeeklyRewardUid(int32_t consecutive_logins);
/// The monthly reward number `login_days`, from 1. `month` counts from 0; -1 stands for any month.
std::string ConstructMonthlyRewardUid(int32_t month, int32_t login_days);

}  // namespace Vantor::TarvoShared::RewardUtils
