#include "shared_support/dates.h"

#include <gtest/gtest.h>

#include <limits>

#include "shared_support/calendar.h"
#include "testing/error_of.h"

namespace Portway {
namespace {

using Pellix::DateTime;
using Pellix::ErrorOf;

TEST(Dates, AreParsedInTheContentsFormat) {
  const struct {
    const char* text;
    int64_t milliseconds;  // 0 when the text is refused.
    const char* error;
    int64_t cms_seconds;
  } cases[] = {
      {"2017-03-01T12:30:15.250", 1488371415250, "", 1488371415},
      {"1970-01-01T00:00:01.5", 1005, "", 1},
      {"1970-01-01T25:00:00.000", 90'000'000, "", 90'000},
      // Overflows 32 bits and wraps, as on the backend.
      {"1970-02-01T600:00:00.000", 31 * 86'400'000LL + 2'160'000'000 - (1LL << 32), "",
       (31 * 86'400'000LL + 2'160'000'000 - (1LL << 32)) / 1000},
      {"2017-03-01 12:30:15", 0, "Date format is incorrect 2017-03-01 12:30:15", 0},
      {"", 0, "Date format is incorrect ", 0},
      {"2017-02-29T00:00:00.000", 0, "No such date", 0},
      {"2017-257-01T00:00:00.000", 0, "No such date", 0},
      {"9999-12-31T24:00:00.000", 0, "The date lies outside the years 1 to 9999", 0},
  };
  for (const auto& c : cases) {
    int64_t milliseconds = 0;
    EXPECT_EQ(ErrorOf([&] { milliseconds = SharedUtils::ParseEpoch(c.text); }), c.error);
    EXPECT_EQ(milliseconds, c.milliseconds) << c.text;
    EXPECT_EQ(SharedUtils::ParseCmsDateString(c.text), c.cms_seconds) << c.text;
  }
  EXPECT_EQ(SharedUtils::ParseEpoch(std::nullopt), -62135596800000);
  EXPECT_EQ(SharedUtils::ParseCmsDateString(std::nullopt), 0);
  EXPECT_EQ(ErrorOf([] { SharedUtils::ParseCmsDateString("2017-x-01T00:00:00.000"); }),
            "Not a number: x");
}

TEST(Dates, OutsideTheYears1To9999AreRefused) {
  EXPECT_EQ(SharedUtils::DateFromMilliseconds(1999), DateTime(1970, 1, 1).AddTicks(19'990'000));
  for (const int64_t limit : {std::numeric_limits<int64_t>::min(),
                              std::numeric_limits<int64_t>::max(), int64_t{253'402'300'800'000}}) {
    EXPECT_THROW(SharedUtils::DateFromMilliseconds(limit), Pellix::ArgumentException) << limit;
  }
  EXPECT_EQ(DateTimeExtensions::GetTime(SharedUtils::DateFromMilliseconds(1999)), 1000);
  EXPECT_EQ(DateTimeExtensions::GetTime(SharedUtils::DateFromMilliseconds(-1999)), -1000);
}

TEST(Calendar, ConvertsTheTimeToItsTimeZone) {
  Calendar calendar(-5'400'000);
  const DateTime time(2020, 3, 1, 0, 10, 30);  // A Sunday.
  calendar.SetTime(time);
  EXPECT_EQ(calendar.Get(Calendar::Year), 2020);
  EXPECT_EQ(calendar.Get(Calendar::Month), 1);
  EXPECT_EQ(calendar.Get(Calendar::DayOfMonth), 29);
  EXPECT_EQ(calendar.Get(Calendar::DayOfWeek), 6);
  EXPECT_EQ(calendar.Get(Calendar::DayOfYear), 60);
  EXPECT_EQ(calendar.Get(Calendar::HourOfDay), 22);
  EXPECT_EQ(calendar.Get(Calendar::Minute), 40);
  EXPECT_EQ(calendar.GetTime(), time);
}

TEST(Calendar, ChangingAFieldAdjustsTheOtherFields) {
  using Move = void (*)(Calendar&);
  const struct {
    DateTime from;
    Move move;
    DateTime to;
  } cases[] = {
      {DateTime(2021, 1, 31), [](Calendar& c) { c.Set(Calendar::Month, 1); }, {2021, 2, 28}},
      {DateTime(2021, 4, 5), [](Calendar& c) { c.Set(Calendar::DayOfMonth, 31); }, {2021, 5, 1}},
      {DateTime(2021, 4, 5, 7), [](Calendar& c) { c.Set(Calendar::HourOfDay, 0); }, {2021, 4, 5}},
      {DateTime(2021, 4, 5), [](Calendar& c) { c.Add(Calendar::Month, -16); }, {2019, 12, 5}},
      {DateTime(2020, 2, 29), [](Calendar& c) { c.Add(Calendar::Year, 1); }, {2021, 2, 28}},
      {DateTime(2021, 4, 5),
       [](Calendar& c) { c.Add(Calendar::Second, -1); },
       {2021, 4, 4, 23, 59, 59}},
  };
  for (const auto& c : cases) {
    Calendar calendar(0);
    calendar.SetTime(c.from);
    c.move(calendar);
    EXPECT_EQ(calendar.GetTime().Format("g s"), c.to.Format("g s"));
  }
  Calendar calendar(0);
  for (const Calendar::Field field : {Calendar::Second, Calendar::Month, Calendar::Year}) {
    for (const int64_t count :
         {std::numeric_limits<int64_t>::min(), std::numeric_limits<int64_t>::max()}) {
      EXPECT_THROW(calendar.Add(field, count), Pellix::ArgumentException) << field;
    }
  }
}

}  // namespace
}  // namespace Portway
