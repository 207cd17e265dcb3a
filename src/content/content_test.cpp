/*
 * Tests content at two levels. Most of the tests write sheets to a file in memory, patch a
 * `ContentDatabase` with it and read typed cells back, including after cuts and changed bytes. The
 * last one leaves out the database and gives `QvyFile` a small handwritten file, in which it
 * breaks one byte at a time and compares the errors that `TestApplication` has collected.
 */
#include <gtest/gtest.h>

#include "content/content_database.h"
#include "content/qvy_file.h"
#include "content/sheet.h"
#include "content/sheet_writer.h"
#include "testing/test_application.h"

namespace Pellix {

PELLIX_ENUM(TestSheetId, Heroes, Levels, Missing);
// `Late` has no column in `MakeHeroes`, so it reads as the fallback until a patch brings it.
PELLIX_SHEET(TestSheetId::Heroes, HeroesColumnId, (Name, String), (Speed, Float), (Lives, Int),
             (IsBoss, Bool), (Tags, Strings), (Scores, Ints), (Late, Int));
PELLIX_SHEET(TestSheetId::Levels, LevelsColumnId, (Xp, Int));
PELLIX_SHEET(TestSheetId::Missing, MissingColumnId, (Anything, String));

namespace {

using Heroes = HeroesColumnId;
using Value = ColumnType::Value;

// The cells of a row follow `.Columns`, not the schema, so a change to one list must be made in
// the other: Lives is second here but third among the schema's named columns.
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

class ContentTest : public testing::Test {
 protected:
  // Returns what `ApplyPatch` does, so a test that needs the content should assert it before
  // reading.
  bool Apply(std::vector<SheetSource> sheets) {
    return content_.ApplyPatch(WriteSheetFile(sheets));
  }

  // Must stay above the database: members are created in this order and destroyed in reverse, so
  // logging is captured for the database's whole life.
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
  // The uid is taken from the first column whatever it is called, here "id".
  EXPECT_EQ(rook.GetString(Heroes::Uid), "rook");

  EXPECT_EQ(content_.GetInt("vesper", Heroes::Lives), -3);
  // -3 keeps its bits when read as unsigned, which gives 4294967296 - 3.
  EXPECT_EQ(content_.GetUint("vesper", Heroes::Lives), 4294967293U);
  EXPECT_EQ(content_.GetString("vesper", Heroes::Name), std::nullopt);
  EXPECT_EQ(content_.GetString("vesper", Heroes::Name, "?"), "?");
  EXPECT_EQ(content_.GetInt("vesper", Heroes::Late, 7), 7) << "the file lacks the column";
  EXPECT_EQ(content_.GetInt("nobody", Heroes::Lives, 7), 7);
  // No file has brought Levels yet, so this reads an empty table and gets the default fallback, 0.
  EXPECT_EQ(content_.GetInt("", LevelsColumnId::Xp), 0);
  EXPECT_FALSE(content_.HasUid(TestSheetId::Missing, "rook"));
  EXPECT_EQ(content_.GetRow(TestSheetId::Heroes, "vesper").GetOrder(), 1);
}

TEST_F(ContentTest, PatchesCellByCellWithTheNewestFirst) {
  ASSERT_TRUE(Apply({MakeHeroes()}));
  // Replaces rook's Lives, adds the `Late` column and a new row, and has only empty cells for
  // vesper, which therefore keeps its -3.
  ASSERT_TRUE(Apply({{.Name = "Heroes",
                      .Columns = {{"Uid"}, {"Late", Value::Int}, {"Lives", Value::Int}},
                      .Rows = {{"rook", 5, 12}, {"vesper", {}, {}}, {"ember", 1, 2}}}}));
  // Only has Lives, so a read of rook's other columns must go back to older files: `Late` to the
  // second and Name to the first.
  ASSERT_TRUE(Apply(
      {{.Name = "Heroes", .Columns = {{"Uid"}, {"Lives", Value::Int}}, .Rows = {{"rook", 15}}},
       {.Name = "Unknown", .Columns = {{"Uid"}}, .Rows = {{"x"}}}}));
  EXPECT_EQ(content_.GetInt("rook", Heroes::Lives), 15);
  EXPECT_EQ(content_.GetInt("rook", Heroes::Late), 5);
  EXPECT_EQ(content_.GetString("rook", Heroes::Name), "Rook");
  EXPECT_EQ(content_.GetInt("vesper", Heroes::Lives), -3) << "an empty cell blanks nothing";
  EXPECT_EQ(content_.GetInt("ember", Heroes::Lives), 2);

  std::string uids;
  for (const Row& row : content_.GetRows(TestSheetId::Heroes))
    uids += std::string(row.GetUid()) + " ";
  EXPECT_EQ(uids, "rook vesper ember ");
  // Being patched twice hasn't moved the row from its first place.
  EXPECT_EQ(content_.GetRow(TestSheetId::Heroes, "rook").GetOrder(), 0);
}

TEST_F(ContentTest, ConvertsWhatWasStoredOtherwise) {
  // Xp is an Int in the schema but text in this file, and Name and Lives are floats. Blanks around
  // a number are ignored, as in " 250 ", while "many" is no number and gives the fallback.
  ASSERT_TRUE(Apply({{.Name = "Levels",
                      .Columns = {{"Level", Value::Int}, {"Xp"}},
                      .Rows = {{1, " 250 "}, {2, "many"}, {2, "twice"}, {{}, "nobody's"}}},
                     {.Name = "Heroes",
                      .Columns = {{"Uid"}, {"Name", Value::Float}, {"Lives", Value::Float}},
                      .Rows = {{"rook", 0.1F, 9.9F}}}}));
  EXPECT_EQ(content_.GetInt("1", LevelsColumnId::Xp), 250) << "a numeric uid is its text";
  EXPECT_EQ(content_.GetInt("2", LevelsColumnId::Xp, -1), -1);
  EXPECT_TRUE(content_.GetBool("2", LevelsColumnId::Xp)) << "any text is true";
  // Two of the four rows are left: the second row with uid 2 and the one without a uid are
  // dropped.
  EXPECT_EQ(content_.GetRows(TestSheetId::Levels).size(), 2U);
  EXPECT_EQ(content_.GetString("rook", Heroes::Name), "0.1");
  EXPECT_EQ(content_.GetInt("rook", Heroes::Lives), 9);
  // Checked before the array is requested: converting single values has logged no error so far,
  // but a single value can't be read as an array.
  EXPECT_EQ(application_.GetErrors().size(), 0U);
  EXPECT_TRUE(content_.GetStringArray("rook", Heroes::Name).empty());
  EXPECT_EQ(application_.GetErrors().back(),
            "Sheet Heroes Column Name is a Float, not a string array");
}

TEST_F(ContentTest, RefusesAFileThatIsCutOffAnywhere) {
  const Bytes file = WriteSheetFile(std::vector{MakeHeroes()});
  // Stops one byte short of the whole file. No intact file is ever applied here, so any row found
  // afterwards would come from a refused one.
  for (size_t size = 0; size < file.size(); size++) {
    ASSERT_FALSE(content_.ApplyPatch(Bytes(file.begin(), file.begin() + static_cast<long>(size))))
        << size;
  }
  EXPECT_TRUE(content_.GetRows(TestSheetId::Heroes).empty());
}

TEST_F(ContentTest, SurvivesAnyChangedByte) {
  const Bytes file = WriteSheetFile(std::vector{MakeHeroes()});
  for (size_t i = 0; i < file.size(); i++) {
    for (const int value : {0, 1, 0x7F, 0x80, 0xFF}) {
      Bytes damaged = file;
      // Overwrites one byte in a fresh copy, so that a failure can be traced to a single place and
      // value.
      damaged[i] = static_cast<uint8_t>(value);
      ContentDatabase content(GetSchemaOf<TestSheetId>());
      static_cast<void>(content.ApplyPatch(damaged));
      for (const Row& row : content.GetRows(TestSheetId::Heroes)) {
        // Cells are read as well, since damage that gets through the patch may only matter here.
        // The values are ignored, as they may have changed.
        row.GetString(Heroes::Name);
        row.GetFloat(Heroes::Speed);
        row.GetIntArray(Heroes::Scores);
      }
    }
  }
}

TEST_F(ContentTest, SaysWhereAFileIsBroken) {
  // One sheet "S" with the columns "uid" and "n", and a row "a" with 5.
  const std::string sound(
      "QVY\0\4\0\0\0\1S\3uid\1n\1a\0\0\0\0\0\0\0\0\0\0\0\0\1\0\2\0\1\2\2\2\4\6\0", 41);
  // Shows that the unchanged bytes are valid, so that each error below is due to the one byte that
  // was changed.
  ASSERT_EQ(QvyFile(ToBytes(sound)).GetAllSheets().at(0)->GetInt(0, 1), 5);

  // `Place` counts from 0, so 40 is the last of the 41 bytes. `Errors` lists the messages in the
  // order of logging: first the check that failed, then the step that gave up because of it.
  struct Case {
    size_t Place;
    char Value;
    std::vector<std::string> Errors;
  };
  for (const Case& c : {
           Case{1, 'v', {"invalid second signature byte", "invalid signature"}},
           Case{3, 2, {"unsupported version 2 > 1", "unsupported version: 2"}},
           Case{7, '\xFF', {"invalid string table size", "unable to parse string table"}},
           Case{31, 4, {"invalid sheet string index: 4:4", "unable to parse sheet names"}},
           Case{36, 1, {"sheet S has two columns named uid", "unable to parse sheet columns: S"}},
           Case{37,
                3,
                {"cell count 3 is not a multiple of column count 2",
                 "unable to parse sheet cells: S"}},
           Case{38, 5, {"invalid cell String index: 5:4", "unable to parse sheet cells: S"}},
           Case{40, 1, {"invalid final byte", "unable to parse final byte 0,41,41"}},
       }) {
    // Adds the place to the message of a failing check, as the cases share the same lines.
    SCOPED_TRACE(c.Place);
    // The application keeps the errors of all cases, so only those from this index on belong to
    // the current one.
    const size_t before = application_.GetErrors().size();
    std::string broken = sound;
    broken[c.Place] = c.Value;
    EXPECT_FALSE(QvyFile(ToBytes(broken)).HasSheets());
    std::vector<std::string> errors(application_.GetErrors().begin() + static_cast<long>(before),
                                    application_.GetErrors().end());
    // Cuts the 9 characters of the common prefix by length, without comparing them, so that the
    // table above can leave it out.
    for (std::string& error : errors) error.erase(0, std::string("QvyFile: ").size());
    EXPECT_EQ(errors, c.Errors);
  }
}

}  // namespace
}  // namespace Pellix
