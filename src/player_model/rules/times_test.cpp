/*
 * Pins down the calendar rules for days, daily crates and login rewards with fixed times in June
 * 2026 and a few special dates. Functions that depend on the current time read it from the context
 * of a `TestAccount`, so tests set `Context.Time` before they call them. Offsets of the player's
 * time zone are passed in hours.
 */
#include <gtest/gtest.h>

#include "player_model/rules/date_time_utils.h"
#include "player_model/rules/reward_times.h"
#include "shared_support/dates.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

/// A time on June 22, the day of most tests, or on another `day` of June.
int64_t At(const std::string& time, int day = 22) {
  // The day isn't padded with a zero, so it must have two digits.
  return Portway::SharedUtils::ParseEpoch("2026-06-" + std::to_string(day) + "T" + time +
                                          ":00.000");
}

TEST(DateTimeUtils, FindsTheBeginningOfThePlayersDay) {
  // At offset 2, 23:30 is already 01:30 of June 23, a day that began at 22:00. At offset -5.5,
  // 03:00 is still 21:30 of June 21, which began at 05:30.
  EXPECT_EQ(DateTimeUtils::GetDateAtBeginningOfDay(At("23:30"), 2), At("22:00"));
  EXPECT_EQ(DateTimeUtils::GetDateAtBeginningOfDay(At("03:00"), -5.5), At("05:30", 21));
  EXPECT_EQ(DateTimeUtils::GetDateAtBeginningOfDay(At("12:00"), 0), At("00:00"));
  // Months count from 0 here, so 5 is June; 7:00 at offset 2 is 05:00.
  EXPECT_EQ(DateTimeUtils::GetDateAtBeginningOfDay(2026, 5, 22, 7, 2), At("05:00"));
  // From 01:30 to midnight are 22.5 hours, or 81,000 seconds. The 999 milliseconds don't shorten
  // them.
  EXPECT_EQ(DateTimeUtils::GetSecondsTillMidnight(At("23:30") + 999, 2), 81'000);
}

TEST(DateTimeUtils, TheRemainingTimeIsMinusOneOutsideAPeriod) {
  TestAccount account;
  account.Context.Time = 5000;
  // The second argument is the end, not a length, and still belongs to the period. A start of 0
  // counts as no start.
  EXPECT_EQ(DateTimeUtils::GetTimeRemainingWithinDuration(1000, 5000), 0);
  EXPECT_EQ(DateTimeUtils::GetTimeRemainingWithinDuration(1000, 4999), -1);
  EXPECT_EQ(DateTimeUtils::GetTimeRemainingWithinDuration(0, 9000), -1);
  EXPECT_EQ(DateTimeUtils::GetTimeRemainingWithinDuration(std::nullopt, std::nullopt), -1);
}

TEST(RewardTimes, DailyCratesBecomeAvailableAtTheScheduledTimes) {
  TestAccount account;
  account.SetConstant("DAILY_CRATE_REWARD_TIMES", "4:00,16:00");
  account.SetConstant("REWARD_READINESS_RESET_TIMES", "4:00,16:00");
  const struct {
    int64_t now;
    int64_t last;
    int64_t eligible;  // 0 for none.
    int64_t next;
    int64_t refresh;
  } cases[] = {
      {At("03:59"), At("17:00", 21), 0, At("04:00"), At("04:00")},
      {At("10:00"), At("17:00", 21), At("04:00"), At("16:00"), At("16:00")},
      {At("12:00"), At("10:00"), 0, At("16:00"), At("16:00")},
      {At("16:00"), At("10:00"), At("16:00"), At("04:00") + 86'400'000, At("16:00")},
      {At("20:00"), At("02:00"), At("04:00"), At("04:00") + 86'400'000, At("04:00") + 86'400'000},
  };
  // The last case shows that the earliest unclaimed time of the day wins: at 20:00, after a claim
  // at 02:00, it is 4:00 and not 16:00. The case at exactly 16:00 shows that the next crate lies
  // strictly in the future, while the refresh time may be the present moment.
  for (const auto& c : cases) {
    SCOPED_TRACE(c.now);
    account.Context.Time = c.now;
    EXPECT_EQ(
        RewardUtils::GetEligibleRewardTimestamp(GameConstants::DAILY_CRATE_REWARD_TIMES, c.last, 0),
        c.eligible);
    EXPECT_EQ(RewardUtils::IsDailyCrateEligible(c.last, 0), c.eligible > 0);
    EXPECT_EQ(RewardUtils::GetNextDailyCrateRewardTime(0), c.next);
    EXPECT_EQ(RewardUtils::GetNextRewardRefreshTime(0), c.refresh);
  }
  account.Context.Time = At("10:00");
  // At offset 2 the crate of 4:00 is due at 02:00, so a claim at 04:30 has used it up and one at
  // 01:30 has not.
  EXPECT_FALSE(RewardUtils::IsDailyCrateEligible(At("04:30"), 2));
  EXPECT_TRUE(RewardUtils::IsDailyCrateEligible(At("01:30"), 2));
}

TEST(RewardTimes, TheDayDeterminesTheUidOfALoginReward) {
  // Days of the week's rewards run from 1 to 7 and start again, so day 15 is 1. The month of a
  // monthly uid counts from 0, so 8 becomes "09".
  EXPECT_EQ(RewardUtils::ConstructWeeklyRewardUid(14), "reward_weekly_7");
  EXPECT_EQ(RewardUtils::ConstructWeeklyRewardUid(15), "reward_weekly_1");
  EXPECT_EQ(RewardUtils::ConstructMonthlyRewardUid(8, 10), "reward_monthly_09_10");
  EXPECT_EQ(RewardUtils::ConstructMonthlyRewardUid(9, 3), "reward_monthly_10_03");
}

TEST(RewardTimes, PlayersWhoStartLateInAMonthSkipItsFirstRewards) {
  const auto on = [](int year, int month, int day) {
    return DateTimeUtils::GetCalendarFromDate(Pellix::DateTime(year, month, day), 0);
  };
  const struct {
    int year, month, day, reward;
  } cases[] = {{2026, 3, 31, 28}, {2026, 3, 15, 12}, {2026, 3, 4, 1},  {2026, 3, 1, 1},
               {2000, 2, 28, 27}, {2100, 2, 28, 28}, {2028, 2, 29, 28}};
  // There are 28 rewards, so the days beyond 28 in a month are subtracted, with 1 as the minimum:
  // March 15 gives 15 - 3 = 12. February 28 gives 27 in 2000, a leap year, but 28 in 2100, which
  // is none.
  for (const auto& c : cases) {
    EXPECT_EQ(RewardUtils::CalculateMonthlyRewardStartDay(on(c.year, c.month, c.day)), c.reward)
        << c.year << " " << c.day;
  }
  const auto on_march_31 = [&](int last_reward_year, int32_t last_start_day) {
    return RewardUtils::CalculateMonthlyRewardStartDay(on(2025, 3, 15), on(2026, 3, 31),
                                                       on(last_reward_year, 3, 1), last_start_day);
  };
  // A last reward in the current month keeps its start day, 5. If that is 0, the first date
  // decides: March 15 gives 12. A last reward in March of the year before counts as another month,
  // so the start is computed from today, March 31.
  EXPECT_EQ(on_march_31(2026, 0), 12);
  EXPECT_EQ(on_march_31(2026, 5), 5);
  EXPECT_EQ(on_march_31(2025, 5), 28);
}

}  // namespace
}  // namespace Vantor::TarvoShared
