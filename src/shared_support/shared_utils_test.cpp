/*
 * Pins the results of the hash, text, number and list helpers to fixed expected values, because
 * the backend has to arrive at the same ones. Tables hold the cases where an obvious
 * implementation would differ: characters outside ASCII, wrapping, and the order of equal
 * elements. A changed expectation here means that client and backend no longer agree.
 */
#include <gtest/gtest.h>

#include <limits>
#include <sstream>

#include "shared_support/hashes.h"
#include "shared_support/integers.h"
#include "shared_support/lists.h"
#include "shared_support/texts.h"
#include "testing/error_of.h"

namespace Portway::SharedUtils {
namespace {

using Pellix::ErrorOf;

// The text hash multiplies by 31 and adds the next UTF-16 unit: "ab" gives 97 * 31 + 98 = 3105.
// The emoji counts as two units, 55357 * 31 + 56832 = 1772899. Longer texts wrap at 32 bits and
// can turn negative.
TEST(Hashes, TextHashesEqualThoseOfTheBackend) {
  const struct {
    const char* text;
    int32_t string_hash;
    int32_t model_hash;
  } cases[] = {
      {"", 0, 1},
      {"a", 97, 523},
      {"ab", 3105, 282943},
      {"ba", 3135, 282943},
      {"{}", 3938, 489919},
      {" \t\n\x01", 962272, 1},
      {"\u0141", 0x141, 331},
      {"a\u00A0\u2003b", 3297630, 282943},
      // A character of two UTF-16 units, D83D and DE00.
      {"\U0001F600", 1772899, 921},
      {"player-4711-player", -1263543521, 1668919207},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(StringHash(c.text), c.string_hash) << c.text;
    EXPECT_EQ(PlayerModelHash(c.text), c.model_hash) << c.text;
  }
}

TEST(Hashes, HashesOfOtherTypesEqualThoseOfTheBackend) {
  EXPECT_EQ(FloatHash(1), 0x3F800000);
  EXPECT_EQ(FloatHash(-0.0F), std::numeric_limits<int32_t>::min());
  // A NaN loses its sign before hashing, whereas the zero above keeps its own.
  EXPECT_EQ(FloatHash(-std::numeric_limits<float>::quiet_NaN()), 0x7FC00000);
  EXPECT_EQ(DateHash({}), 0);
  EXPECT_EQ(DateHash(Pellix::DateTime(2017, 3, 1)), -2027251366);
}

TEST(Texts, AreSplitAsOnTheBackend) {
  using Parts = std::vector<std::string>;
  EXPECT_EQ(Split(" a ,, b\u00A0", ','), (Parts{"a", "", "b"}));
  // In UTF-8 the last two characters begin with the same byte, so a search for single bytes would
  // cut the second one apart.
  EXPECT_EQ(StringUtils::Split("a;, b\u00E9\u00E8", ",;\u00E9"), (Parts{"a", "", " b", "\u00E8"}));
  EXPECT_EQ(StringUtils::Split("a\tb", ""), (Parts{"a", "b"}));
  EXPECT_TRUE(StringUtils::IsBlank(" \u2003"));
  // The emoji takes up units 0 and 1, so the "a" is unit 2.
  EXPECT_EQ(Substring("\U0001F600ab", 2, 3), "a");
  EXPECT_THROW(Substring("ab", 3), Pellix::ArgumentException);
}

TEST(Integers, ThrowForInvalidTextAndDivisionByZero) {
  EXPECT_EQ(Parse(" -12 "), -12);
  EXPECT_EQ(ErrorOf([] { Parse("1x"); }), "Not a number: 1x");
  EXPECT_EQ(ErrorOf([] { Parse("2147483648"); }), "Too big a number: 2147483648");
  EXPECT_EQ(ConvertHexStringToInt(" 7fffFFFF "), 2147483647);
  EXPECT_EQ(ConvertHexStringToInt("80000000"), std::numeric_limits<int32_t>::min());
  for (const char* bad : {"", "0x1", "-1", "+1", "100000000"}) {
    EXPECT_THROW(ConvertHexStringToInt(bad), NumberException) << bad;
  }
  EXPECT_EQ(UnsignedRightShift(-1, 28), 15);
  // The shift by 32 counts as a shift by 0, because 32 & 31 is 0.
  EXPECT_EQ(UnsignedRightShift(-1, 32), -1);
  EXPECT_EQ(Divide(-7, 2), -3);
  EXPECT_EQ(Divide(std::numeric_limits<int64_t>::min(), -1), std::numeric_limits<int64_t>::min());
  EXPECT_EQ(ErrorOf([] { Divide(1, 0); }), "Division by zero");
}

// Compares the digit and ignores the letter, so the letters reveal how equal elements were moved.
int CompareFirst(const std::string& a, const std::string& b) { return a[0] - b[0]; }

// In "1a 1b 1c 1d" the first pass swaps the outer and then the inner pair, giving "1d 1c 1b 1a".
// Sorting the two halves swaps each of them once more: "1c 1d 1a 1b". A stable sort, or another
// choice of pivot, would fail here.
TEST(Lists, SortEqualElementsAsTheBackendDoes) {
  const struct {
    const char* given;
    const char* sorted;
  } cases[] = {
      {"", ""},
      {"2a 1b", "1b 2a"},
      {"1a 1b 1c 1d", "1c 1d 1a 1b"},
      {"3a 1b 2c 1d 3e 2f 1g", "1g 1b 1d 2f 2c 3a 3e"},
      {"3a 3b 1c 2d 1e 2f 3g 1h 2i 1j 3k 2l", "1h 1e 1c 1j 2i 2l 2f 2d 3a 3k 3g 3b"},
  };
  for (const auto& c : cases) {
    std::istringstream words(c.given);
    std::vector<std::string> list(std::istream_iterator<std::string>(words), {});
    Sort(list, CompareFirst);
    std::string sorted;
    for (const std::string& word : list) sorted += (sorted.empty() ? "" : " ") + word;
    EXPECT_EQ(sorted, c.sorted);
  }
}

TEST(Lists, ThrowIfTheComparisonIsInconsistent) {
  std::vector<int> list = {1, 2, 3, 4, 5};
  // As each element claims to be below the pivot, the left index runs to 5, past the end, where
  // the bounds check throws.
  EXPECT_THROW(Sort(list, [](int, int) { return -1; }), Pellix::InvalidOperationException);
}

// A missing key gives the complement of its place: 15 belongs at index 1, and ~1 is -2. Of the
// three equal elements, the search finds index 2 because it probes the middle first.
TEST(Lists, BinarySearchFindsAnElementOrWhereItBelongs) {
  const std::vector<int> list = {10, 20, 20, 20, 30};
  const struct {
    int key;
    int place;
  } cases[] = {{5, -1}, {10, 0}, {15, -2}, {20, 2}, {30, 4}, {99, -6}};
  const auto compare = [](int a, int b) { return a - b; };
  for (const auto& c : cases) EXPECT_EQ(BinarySearch(list, c.key, compare), c.place) << c.key;
  EXPECT_EQ(BinarySearch(std::vector<int>(), 1, compare), -1);
}

}  // namespace
}  // namespace Portway::SharedUtils
