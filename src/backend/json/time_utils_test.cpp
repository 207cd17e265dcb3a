/*
 * Checks `TimeUtils` in both directions and at both ends of its range. Expected values are fixed
 * dates and counts, and `ErrorOf` turns a thrown exception into its text for comparison.
 */
#include "backend/json/time_utils.h"

#include <gtest/gtest.h>

#include <limits>

#include "backend/json/json_value.h"
#include "testing/error_of.h"

namespace Corvane::Tarvo {
namespace {

using Pellix::DateTime;
using Pellix::ErrorOf;

TEST(TimeUtils, CountsFrom1970AndDropsFractionsOfSeconds) {
  const DateTime time(2001, 9, 9, 1, 46, 40);
  EXPECT_EQ(TimeUtils::GetTimeInSeconds(time), 1'000'000'000);
  EXPECT_EQ(TimeUtils::GetTimeInMilliseconds(time), 1'000'000'000'000);
  EXPECT_EQ(TimeUtils::SecToDateTime(1'000'000'000), time);
  EXPECT_EQ(TimeUtils::MsToDateTime(1'000'000'000'000), time);
  // Lies 1.9 seconds before 1970. The expected -1 shows cutting toward zero, where rounding down
  // would give -2.
  const DateTime before_1970 = TimeUtils::EPOCH.AddTicks(-19 * DateTime::TICKS_PER_SECOND / 10);
  EXPECT_EQ(TimeUtils::GetTimeInSeconds(before_1970), -1);
}

TEST(TimeUtils, AcceptsTimesAsIntegersOrText) {
  EXPECT_EQ(TimeUtils::SecToDateTime(JsonValue(86'400)), DateTime(1970, 1, 2));
  // These milliseconds are 1,000,000 seconds, or 11 days, 13:46:40. A leading space and a plus
  // sign are accepted.
  EXPECT_EQ(TimeUtils::MsToDateTime(JsonValue(" +1000000000")), DateTime(1970, 1, 12, 13, 46, 40));
  EXPECT_EQ(ErrorOf([] { TimeUtils::SecToDateTime(JsonValue()); }),
            "Can't convert object to DateTime if object is null.");
  EXPECT_EQ(ErrorOf([] { TimeUtils::SecToDateTime(JsonValue("noon")); }),
            "An integer is expected.");
}

TEST(TimeUtils, RefusesTimesOutsideTheYears1To9999) {
  constexpr int64_t kLastSecond = 253'402'300'799;
  constexpr int64_t kFirstSecond = -62'135'596'800;
  EXPECT_EQ(TimeUtils::SecToDateTime(kLastSecond), DateTime(9999, 12, 31, 23, 59, 59));
  EXPECT_EQ(TimeUtils::SecToDateTime(kFirstSecond), DateTime());
  EXPECT_EQ(ErrorOf([] { TimeUtils::SecToDateTime(kLastSecond + 1); }),
            "Unable to convert 253402300800 seconds to DateTime.");
  EXPECT_NE(ErrorOf([] { TimeUtils::SecToDateTime(kFirstSecond - 1); }), "");
  // One millisecond past the last accepted value, which ends in 999.
  EXPECT_EQ(ErrorOf([] { TimeUtils::MsToDateTime((kLastSecond + 1) * 1000); }),
            "Unable to convert 253402300800000 milliseconds to DateTime.");
  // The lowest possible count must also end in an exception, not in an overflow.
  EXPECT_NE(ErrorOf([] { TimeUtils::MsToDateTime(std::numeric_limits<int64_t>::min()); }), "");
}

}  // namespace
}  // namespace Corvane::Tarvo
