/*
 * Checks the text layer with GoogleTest: enum names, formatting, parsing and conversion of
 * numbers, UTF-8 and UTF-16, sorting, dates and cultures. Many tests run a table of inputs and
 * expected results through one loop. The tests share no state and may run in any order.
 */
#include "platform/text/text.h"

#include <gtest/gtest.h>

#include <limits>

#include "platform/math/numbers.h"
#include "platform/text/culture.h"
#include "platform/text/date_time.h"
#include "platform/text/format.h"

namespace Pellix {
namespace {

// The values are deliberately out of order, and Blue continues from Red, so it is 0. Sorted, they
// are -1, 0, 5 and 9.
PELLIX_ENUM(Tint, Green = 5, Red = -1, Blue, Violet = 9);

TEST(EnumTable, SortsMembersByValue) {
  using Table = EnumTable<Tint>;
  const std::vector<std::string_view> names(Table::GetNames().begin(), Table::GetNames().end());
  EXPECT_EQ(names, (std::vector<std::string_view>{"Red", "Blue", "Green", "Violet"}));
  EXPECT_EQ(Table::GetValues()[1], Tint::Blue);
  EXPECT_EQ(Table::GetName(Tint::Green), "Green");
  // A value without a member is written as its number.
  EXPECT_EQ(Table::GetName(static_cast<Tint>(6)), "6");
  EXPECT_EQ(Table::Find("Violet"), Tint::Violet);
  EXPECT_EQ(Table::Find("violet"), std::nullopt);
}

// Several cases pin down rounding. -1234.25 with "n1" is a half and goes away from zero to
// -1,234.3. The float 0.005F is slightly below 0.005 in binary, yet must give 0.01, so its short
// decimal digits count. -0.04 rounds to zero and must lose its minus.
TEST(Format, FillsPlaceholders) {
  const struct {
    std::string text;
    const char* expected;
  } cases[] = {
      {Format("{1}-{0}-{1}", 1, "a"), "a-1-a"},
      {Format("{{0}} {0}", true), "{0} True"},
      {Format("[{0,5}|{1,-5}]", 12, "ab"), "[   12|ab   ]"},
      {Format("{0} {1} {2} {3}", 5.0F, 0.1F, 1e9F, 1.0 / 3), "5 0.1 1E+09 0.333333333333333"},
      {Format("{0:n0} {1:n1} {2:F2}", 1234567, -1234.25, 0.005F), "1,234,567 -1,234.3 0.01"},
      {Format("{0:#.##}|{1:#.##}|{2:#.##}", 0.0, 0.5, 4.76837158), "|.5|4.77"},
      {Format("{0:0.0} {1:0.0}", 1234.56, -0.04), "1234.6 0.0"},
      {Format("{0:X8} {1:x} {2:X}", 0xBEEF, 255U, int32_t{-1}), "0000BEEF ff FFFFFFFF"},
      {Format("{0}", std::numeric_limits<int64_t>::min()), "-9223372036854775808"},
      {Format("{0}", Tint::Green), "Green"},
  };
  for (const auto& c : cases) EXPECT_EQ(c.text, c.expected);
  // Each text is given one argument, so "{1}" fails for its index. The others break the syntax,
  // name an unknown form, ask for a negative number of digits or overflow an `int`.
  for (const char* bad :
       {"{1}", "{", "}", "{a}", "{0", "{0;}", "{0:q}", "{0:X-1}", "{0:F-1}", "{99999999999}"}) {
    EXPECT_THROW(Format(bad, 1), FormatError) << bad;
  }
}

TEST(Numbers, AreParsedOrRejectedWithAReason) {
  using Result = Numbers::ParseResult;
  // Each text goes through both parsers, since the reason for a rejection may differ: "2147483648"
  // is one too many for an `int32_t` but fine as a float, while "1e99" is no integer at all and
  // too large for a float.
  const struct {
    const char* text;
    Result whole;
    Result real;
  } cases[] = {
      {" +12 ", Result::Ok, Result::Ok},
      {"-2147483648", Result::Ok, Result::Ok},
      {"2147483648", Result::OutOfRange, Result::Ok},
      {"1.5", Result::BadFormat, Result::Ok},
      {"1,5", Result::BadFormat, Result::BadFormat},
      {"1e99", Result::BadFormat, Result::OutOfRange},
      {"+-1", Result::BadFormat, Result::BadFormat},
      {"", Result::BadFormat, Result::BadFormat},
  };
  for (const auto& c : cases) {
    int32_t whole = 0;
    float real = 0;
    EXPECT_EQ(Numbers::ParseInt32(c.text, whole), c.whole) << c.text;
    EXPECT_EQ(Numbers::ParseFloat(c.text, real), c.real) << c.text;
  }
  uint32_t number = 0;
  // A negative number is well formed, so it counts as out of range and not as a bad format.
  EXPECT_EQ(Numbers::ParseUInt32("-1", number), Result::OutOfRange);
  EXPECT_EQ(Numbers::ParseHex("FF", number), Result::Ok);
  EXPECT_EQ(number, 255U);
}

// Fractions are cut toward zero, values beyond the range stop at its nearest end, and NaN becomes
// 0. A plain cast would be undefined for the last two.
TEST(Numbers, ConvertToIntegersWithoutOverflow) {
  const float nan = std::numeric_limits<float>::quiet_NaN();
  EXPECT_EQ(Numbers::ToInt32(-1.9F), -1);
  EXPECT_EQ(Numbers::ToInt32(3e9F), std::numeric_limits<int32_t>::max());
  EXPECT_EQ(Numbers::ToInt32(-3e9F), std::numeric_limits<int32_t>::min());
  EXPECT_EQ(Numbers::ToInt32(nan), 0);
  EXPECT_EQ(Numbers::ToUInt32(-1), 0U);
  EXPECT_EQ(Numbers::ToUInt32(5e9F), std::numeric_limits<uint32_t>::max());
  // Halves go to the even neighbour here, unlike in `Format`, where they go away from zero.
  EXPECT_EQ(Numbers::RoundHalfEven(2.5), 2);
  EXPECT_EQ(Numbers::RoundHalfEven(-3.5), -4);
}

TEST(Text, ReplacesInvalidUtf8AndUtf16) {
  // The number of U+FFFD matters. A sequence that is cut off gives one for all its bytes, but a
  // second byte that can't follow its lead gives one for the lead and one for each byte after it.
  const struct {
    std::string bytes;
    std::u16string units;
  } cases[] = {
      {"aß€😀", u"aß€😀"},
      {"a\xE2\x82", u"a\uFFFD"},                // Cut off.
      {"\xC0\xAF", u"\uFFFD\uFFFD"},            // Overlong.
      {"\xED\xA0\x80", u"\uFFFD\uFFFD\uFFFD"},  // A surrogate.
      {"\xF4\x90\x80\x80!", u"\uFFFD\uFFFD\uFFFD\uFFFD!"},
  };
  for (const auto& c : cases) EXPECT_EQ(Text::ToUtf16(c.bytes), c.units) << c.bytes;
  // The first half of a pair without its second half; the "x" after it must survive.
  const char16_t lone[] = {0xD83D, 'x'};
  EXPECT_EQ(Text::ToUtf8({lone, 2}), "\uFFFDx");
  EXPECT_EQ(Text::Utf16Length("a😀"), 3U);
  // In 16-bit units the emoji fills places 1 and 2.
  EXPECT_EQ(Text::Utf16Substring("a😀b", 1, 2), "😀");
  EXPECT_EQ(Text::Trim("\u00A0 a b\u2003\n"), "a b");
  EXPECT_EQ(Text::Trim("\u2003"), "");
}

TEST(Text, IsSplitAtSeparators) {
  std::string_view rest = "a,,b";
  // The fourth call finds `rest` used up and returns an empty piece again, so a caller has to test
  // `rest` to know when to stop.
  for (const char* piece : {"a", "", "b", ""}) EXPECT_EQ(Text::TakeUpTo(rest, ','), piece);
}

TEST(Text, SortsPunctuationBeforeDigitsBeforeLettersOfEitherCase) {
  // The list is in strictly ascending order, and each text is compared with each in both
  // directions. This also shows that swapping the arguments flips the sign and that only equal
  // texts give 0.
  const std::vector<std::string> sorted = {"", "_a", "1", "a", "A", "ab", "Ab", "b", "É", "я"};
  for (size_t i = 0; i < sorted.size(); i++) {
    for (size_t j = 0; j < sorted.size(); j++) {
      const int order = Text::Compare(sorted[i], sorted[j]);
      EXPECT_EQ(order < 0, i < j) << sorted[i] << " " << sorted[j];
      EXPECT_EQ(order == 0, i == j) << sorted[i] << " " << sorted[j];
    }
  }
  EXPECT_TRUE(Text::EqualsIgnoreCase("ÀB", "àb"));
  EXPECT_FALSE(Text::EqualsIgnoreCase("ab", "abc"));
}

TEST(DateTime, AddsMonthsAndFormatsDates) {
  const DateTime date(2024, 1, 31, 9, 5, 7);
  // February has no 31st, so the day is limited to the last of the month, which is the 29th in a
  // leap year.
  EXPECT_EQ(date.AddMonths(1).Format("yyyy-MM-dd H:mm:ss.fff"), "2024-02-29 9:05:07.000");
  EXPECT_EQ(date.AddMonths(-2).Format("g"), "11/30/2023 09:05");
  EXPECT_EQ(date.ToUnixSeconds(), 1706691907);
  // Times before 1970 must round down: one millisecond earlier is the last one of 1969, not a
  // negative part of a second.
  EXPECT_EQ(DateTime::FromUnixMilliseconds(-1).Format("yyyy H:mm:ss.fff"), "1969 23:59:59.999");
  EXPECT_EQ(DateTime().GetYear(), 1);
  EXPECT_THROW(DateTime(2023, 2, 29), Exception);
}

TEST(Culture, FormatsNumbersWithItsThousandsSeparator) {
  EXPECT_EQ(Culture::Find("de-DE").FormatGrouped(-1234567), "-1.234.567");
  EXPECT_EQ(Culture::Find("fr-FR").FormatGrouped(1000), "1\u00A0000");
  // A culture that isn't known falls back to "en-US".
  EXPECT_EQ(Culture::Find("es-LA").GetName(), "en-US");
  EXPECT_EQ(Culture::Find("en-US").FormatGrouped(999), "999");
}

}  // namespace
}  // namespace Pellix
