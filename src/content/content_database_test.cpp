/*
 * Tests the content database from file bytes to typed values. `WriteSheetFile` turns `SheetSource`
 * literals into a file, the fixture applies it as a patch, and the tests read the cells back
 * through rows or by uid. A `TestApplication` collects what is logged on the way. Later tests
 * cover what callers rely on beyond plain values: damaged files change nothing or at least do no
 * harm to reading, rows stay in place, and reads don't allocate.
 */
#include "content/content_database.h"

#include <gtest/gtest.h>

#include "content/sheet_writer.h"
#include "testing/allocation_counter.h"
#include "testing/test_application.h"

namespace Pellix {

// No test supplies a sheet for `Missing`, so it stands for one that the schema knows but the files
// lack.
PELLIX_ENUM(TestSheetId, Heroes, Levels, Missing);
PELLIX_SHEET(TestSheetId::Heroes, HeroesColumnId, (Name, String), (Speed, Float), (Lives, Int),
             (IsBoss, Bool), (Tags, Strings), (Scores, Ints), (Late, Int));
PELLIX_SHEET(TestSheetId::Levels, LevelsColumnId, (Xp, Int));
PELLIX_SHEET(TestSheetId::Missing, MissingColumnId, (Anything, String));

namespace {

using Heroes = HeroesColumnId;
using Value = ColumnType::Value;

// Differs from the schema on purpose: the columns are in another order, the uid's is called "id",
// `Late` is absent and "Unread" is extra. A `{}` is an empty cell, whereas the empty vector in the
// second row is an array without items.
SheetSource MakeHeroes() {
  return {.Name = "Heroes",
          .Columns = {{"id"},
                      {"Lives", Value::Int},
                      {"Name"},
                      {"Speed", Value::Float},
                      {"IsBoss", Value::Bool},
                      {"Tags", Value::String, true},
                      {"Scores", Value::Int, true},
                      {"Unread"}},
          .Rows = {{"rook", 10, "Rook", 4.5F, true, std::vector<std::string>{"big", "slow"},
                    std::vector<int32_t>{3, -1}, "?"},
                   {"vesper", -3, {}, -0.25F, false, {}, std::vector<int32_t>{}, {}}}};
}

// Makes the levels from `begin` up to but not including `end`, with the level as a numeric uid and
// ten times as much Xp: level 3 has 30.
SheetSource MakeLevels(int begin, int end) {
  SheetSource sheet{
      .Name = "Levels", .Columns = {{"Level", Value::Int}, {"Xp", Value::Int}}, .Rows = {}};
  for (int level = begin; level < end; level++) sheet.Rows.push_back({level, 10 * level});
  return sheet;
}

class ContentTest : public testing::Test {
 protected:
  bool Apply(std::vector<SheetSource> sheets) {
    return content_.ApplyPatch(WriteSheetFile(sheets));
  }

  // Declared before the database, so it is there first and goes last, and collects whatever the
  // database logs in between.
  TestApplication application_;
  ContentDatabase content_{GetSchemaOf<TestSheetId>()};
};

TEST_F(ContentTest, ReadsCellsByNameWhateverTheirPlaceInTheFile) {
  ASSERT_TRUE(Apply({MakeHeroes()}));
  const Row& rook = content_.GetRow(TestSheetId::Heroes, "rook");
  EXPECT_EQ(rook.GetString(Heroes::Name), "Rook");
  EXPECT_EQ(rook.GetFloat(Heroes::Speed), 4.5F);
  EXPECT_EQ(rook.GetInt(Heroes::Lives), 10);
  EXPECT_TRUE(rook.GetBool(Heroes::IsBoss));
  ASSERT_EQ(rook.GetStringArray(Heroes::Tags).size(), 2U);
  EXPECT_EQ(rook.GetStringArray(Heroes::Tags)[1], "slow");
  EXPECT_EQ(rook.GetIntArray(Heroes::Scores)[1], -1);
  EXPECT_EQ(rook.GetString(Heroes::Uid), "rook");

  EXPECT_EQ(content_.GetInt("vesper", Heroes::Lives), -3);
  // The same cell read as unsigned wraps around: 2^32 - 3 = 4294967293.
  EXPECT_EQ(content_.GetUint("vesper", Heroes::Lives), 4294967293U);
  // An empty cell, a column that the file lacks and an unknown uid all end in the fallback, or in
  // nullopt where none can be given.
  EXPECT_EQ(content_.GetString("vesper", Heroes::Name), std::nullopt);
  EXPECT_EQ(content_.GetString("vesper", Heroes::Name, "?"), "?");
  EXPECT_EQ(content_.GetInt("vesper", Heroes::Late, 7), 7) << "the file lacks the column";
  EXPECT_EQ(content_.GetInt("nobody", Heroes::Lives, 7), 7);
  EXPECT_EQ(content_.GetInt("", LevelsColumnId::Xp), 0);
  EXPECT_FALSE(content_.HasUid(TestSheetId::Missing, "rook"));
  EXPECT_EQ(content_.GetRow(TestSheetId::Heroes, "vesper").GetOrder(), 1);
}

TEST_F(ContentTest, ReadsEachCellFromTheNewestFileThatHasIt) {
  ASSERT_TRUE(Apply({MakeHeroes()}));
  // "ember" is first in this file but new to the table, so it goes behind the rows that exist:
  // rook 0, vesper 1, ember 2.
  ASSERT_TRUE(Apply({{.Name = "Heroes",
                      .Columns = {{"Uid"}, {"Late", Value::Int}, {"Lives", Value::Int}},
                      .Rows = {{"ember", 1, 2}, {"rook", 5, 12}, {"vesper", {}, {}}}}}));
  // After this, rook's cells come from three files: Lives went from 10 to 12 to 15, Late is from
  // the second file and Name from the first. The unknown sheet is skipped without making the patch
  // fail.
  ASSERT_TRUE(Apply(
      {{.Name = "Heroes", .Columns = {{"Uid"}, {"Lives", Value::Int}}, .Rows = {{"rook", 15}}},
       {.Name = "Unknown", .Columns = {{"Uid"}}, .Rows = {{"x"}}}}));
  EXPECT_EQ(content_.GetInt("rook", Heroes::Lives), 15);
  EXPECT_EQ(content_.GetInt("rook", Heroes::Late), 5);
  EXPECT_EQ(content_.GetString("rook", Heroes::Name), "Rook");
  EXPECT_EQ(content_.GetInt("vesper", Heroes::Lives), -3) << "an empty cell blanks nothing";
  EXPECT_EQ(content_.GetInt("ember", Heroes::Lives), 2);

  std::string uids;
  for (const Row& row : content_.GetRows(TestSheetId::Heroes)) {
    uids += std::string(row.GetUid()) + " ";
  }
  EXPECT_EQ(uids, "rook vesper ember ");
  EXPECT_EQ(content_.GetRow(TestSheetId::Heroes, "rook").GetOrder(), 0);
  EXPECT_EQ(content_.GetRow(TestSheetId::Heroes, "ember").GetOrder(), 2);
}

TEST_F(ContentTest, ConvertsCellsToTheRequestedType) {
  // Levels holds numbers as text and Heroes holds floats where the schema wants a string and an
  // int. Of the two rows with uid 2 the first is kept, so "many" is what the reads below find.
  ASSERT_TRUE(Apply({{.Name = "Levels",
                      .Columns = {{"Level", Value::Int}, {"Xp"}},
                      .Rows = {{1, " 250 "}, {2, "many"}, {2, "twice"}, {{}, "nobody's"}}},
                     {.Name = "Heroes",
                      .Columns = {{"Uid"}, {"Name", Value::Float}, {"Lives", Value::Float}},
                      .Rows = {{"rook", 0.1F, 9.9F}}}}));
  EXPECT_EQ(content_.GetInt("1", LevelsColumnId::Xp), 250) << "a numeric uid is its text";
  EXPECT_EQ(content_.GetInt("2", LevelsColumnId::Xp, -1), -1);
  EXPECT_TRUE(content_.GetBool("2", LevelsColumnId::Xp)) << "any text is true";
  EXPECT_EQ(content_.GetRows(TestSheetId::Levels).size(), 2U);
  EXPECT_EQ(content_.GetString("rook", Heroes::Name), "0.1");
  // The fraction is cut off, not rounded: 9.9 gives 9.
  EXPECT_EQ(content_.GetInt("rook", Heroes::Lives), 9);
  // The numbers in the first two messages equal the index of the row's first cell: with two
  // columns, the third row begins at cell 4 and the fourth at cell 6.
  EXPECT_EQ(application_.GetWarnings(),
            (std::vector<std::string>{"Ignoring duplicate row 4 uid 2 in sheet Levels",
                                      "Unable to get uid for row 6 in sheet Levels",
                                      "Sheet Heroes Column Name is a float, not a string"}));
  EXPECT_EQ(application_.GetErrors().size(), 0U);
  // Reads twice but expects one error, so that a read repeated many times doesn't flood the log.
  for (int i = 0; i < 2; i++) {
    EXPECT_TRUE(content_.GetStringArray("rook", Heroes::Name).empty());
  }
  EXPECT_EQ(application_.GetErrors(),
            std::vector<std::string>{"Sheet Heroes Column Name is a Float, not a string array"});
}

TEST_F(ContentTest, IgnoresAllOfATruncatedPatch) {
  // A good file goes first, so that a partly applied patch would show as a changed name or added
  // rows.
  ASSERT_TRUE(Apply({{.Name = "Heroes", .Columns = {{"Uid"}, {"Name"}}, .Rows = {{"rook", "R"}}}}));
  const Bytes file = WriteSheetFile(std::vector{MakeHeroes(), MakeLevels(0, 3)});
  // Tries each length from empty to one byte short. Heroes comes before Levels in the file, so the
  // late cuts leave one whole sheet in front, which must not be applied either.
  for (auto end = file.begin(); end != file.end(); ++end) {
    ASSERT_FALSE(content_.ApplyPatch(Bytes(file.begin(), end))) << end - file.begin();
  }
  EXPECT_EQ(content_.GetString("rook", Heroes::Name), "R");
  EXPECT_EQ(content_.GetRows(TestSheetId::Heroes).size(), 1U);
  EXPECT_TRUE(content_.GetRows(TestSheetId::Levels).empty());
}

TEST_F(ContentTest, SurvivesAnyChangedByte) {
  const Bytes file = WriteSheetFile(std::vector{MakeHeroes()});
  for (size_t i = 0; i < file.size(); i++) {
    // These are the ends of the signed and unsigned byte ranges, and 1. Some may equal the byte
    // that is there or still make a valid file, so the result of the patch isn't checked; the test
    // only asks that patching and reading don't crash.
    for (const int value : {0, 1, 0x7F, 0x80, 0xFF}) {
      Bytes damaged = file;
      damaged[i] = static_cast<uint8_t>(value);
      // A new database for each try, so that no damage carries over to the next.
      ContentDatabase content(GetSchemaOf<TestSheetId>());
      static_cast<void>(content.ApplyPatch(damaged));
      for (const Row& row : content.GetRows(TestSheetId::Heroes)) {
        row.GetString(Heroes::Name);
        row.GetFloat(Heroes::Speed);
        row.GetIntArray(Heroes::Scores);
      }
    }
  }
}

TEST_F(ContentTest, ReadsCellsWithoutAllocating) {
  ASSERT_TRUE(Apply({MakeHeroes()}));
  // Stores a number as text, so that reading `Late` includes a conversion.
  ASSERT_TRUE(Apply({{.Name = "Heroes", .Columns = {{"Uid"}, {"Late"}}, .Rows = {{"rook", "4"}}}}));
  // Starts after the patches, which are free to allocate.
  const AllocationCounter allocations;
  const Row& rook = content_.GetRow(TestSheetId::Heroes, "rook");
  const size_t items = rook.GetString(Heroes::Name, "").size() +
                       rook.GetStringArray(Heroes::Tags).size() +
                       rook.GetIntArray(Heroes::Scores).size();
  const int sum = rook.GetInt(Heroes::Lives) + rook.GetInt(Heroes::Late);
  EXPECT_EQ(allocations.GetCount(), 0);
  // 4 letters of "Rook", 2 tags and 2 scores; the sum below is 10 lives and the converted 4.
  EXPECT_EQ(items, 8U);
  EXPECT_EQ(sum, 14);
}

TEST_F(ContentTest, RowsKeepTheirMemoryAddressWhilePatchesAddRows) {
  ASSERT_TRUE(Apply({MakeLevels(0, 1)}));
  const Row& first = content_.GetRow(TestSheetId::Levels, "0");
  // `end` runs through 3, 9, 27, 81, 243 and 729. Each patch begins at a quarter of its end, below
  // the previous end, so the files overlap without a gap and add up to 729 rows.
  for (int end = 3; end < 1000; end *= 3) ASSERT_TRUE(Apply({MakeLevels(end / 4, end)}));
  // Callers may hold a `Row` reference across patches, which breaks if the table ever moves its
  // rows as it grows.
  EXPECT_EQ(&content_.GetRow(TestSheetId::Levels, "0"), &first);
  EXPECT_EQ(content_.GetRows(TestSheetId::Levels).size(), 729U);
  // Goes one past the last level, which must give the fallback.
  for (int level = 0; level <= 729; level++) {
    ASSERT_EQ(content_.GetInt(std::to_string(level), LevelsColumnId::Xp, -1),
              level < 729 ? 10 * level : -1);
  }
}

// More columns than 16 bits can count. An index cut to 16 bits would turn 69,999 into 4,463, where
// the cell holds 1; only the last holds 2. The first cell makes the uid "1".
TEST_F(ContentTest, FindsTheLastOf70000Columns) {
  SheetSource sheet{.Name = "Levels", .Columns = {}, .Rows = {{}}};
  for (int i = 0; i < 70'000; i++) sheet.Columns.push_back({std::to_string(i), Value::Int});
  sheet.Columns.back().Name = "Xp";
  sheet.Rows[0].resize(sheet.Columns.size(), 1);
  sheet.Rows[0].back() = 2;
  ASSERT_TRUE(Apply({sheet}));
  EXPECT_EQ(content_.GetInt("1", LevelsColumnId::Xp), 2);
}

TEST_F(ContentTest, FindsSheetsAndColumnsByName) {
  ASSERT_TRUE(Apply({MakeHeroes()}));
  const Schema schema = content_.GetSchema();
  const SheetIndex heroes = FindSheet(schema, "Heroes").value();
  EXPECT_EQ(content_.GetInt("rook", FindColumn(schema, heroes, "Lives").value()), 10);
  // `Xp` belongs to Levels, so a search in Heroes must not find it; sheet names must also match in
  // case.
  EXPECT_FALSE(FindColumn(schema, heroes, "Xp"));
  EXPECT_FALSE(FindSheet(schema, "heroes"));
}

}  // namespace
}  // namespace Pellix
