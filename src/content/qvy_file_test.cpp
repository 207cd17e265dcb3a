/*
 * Checks the reader of sheet files against bytes written by hand, both whole files and files with
 * one damaged piece. JoinPieces and Replace build them from kPieces, so a case states only the
 * bytes that differ, and GetErrors loads a file that has to fail and returns what was logged. The
 * tables of texts, numbers and arrays begin with a count of four bytes, lowest first. Lengths,
 * indexes and later counts take seven bits a byte, highest first: \x82\x2C is 2 * 128 + 44 = 300.
 */
#include "content/qvy_file.h"

#include <gtest/gtest.h>

#include <limits>

#include "content/sheet.h"
#include "testing/allocation_counter.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

using namespace std::string_literals;

// Files written by hand, to find a mistake that reader and writer share.

/// One sheet "S" with the columns "uid" and "n", and a row "a" with 5.
const std::string kFirstVersion =
    "QVY\0\4\0\0\0\1S\3uid\1n\1a\0\0\0\0\0\0\0\0\0\0\0\0"
    "\1\0\2\0\1\2\2\2\4\6\0"s;

/// The pieces of a file with a row that has a cell of each type.
enum Piece {
  // The order is that of the file and of kPieces, which is indexed by these values. kEnd must stay
  // last, since Replace joins up to kEnd + 1.
  kHead,
  kStrings,
  kInts,
  kFloats,
  kStringArrays,
  kNonNegativeArrays,
  kIntArrays,
  kFloatArrays,
  // From here on, a piece's count has a variable length instead of four bytes. The test of
  // impossible counts compares with kNames for this reason.
  kNames,
  kColumns,
  kCells,
  kEnd,
};
// A column is a type and the index of its name. Cells count from 1, so \1 is the first entry of a
// table, and \x82\x2D is 301 for the integer 300. The bool is the single byte \xFF: if it
// continued into the next byte, the row would lack cells.
const std::string kPieces[] = {
    "QVY\1"s,
    "\11\0\0\0\1a\1b\1c\1d\1e\1f\1g\1h\2i\xFF"s,
    "\2\0\0\0\xFB\xFF\xFF\xFF\xFF\xFF\xFF\x7F"s,  // -5 and the largest integer.
    "\1\0\0\0\0\0\x20\xC0"s,                      // -2.5
    "\1\0\0\0\2\1\10"s,
    "\1\0\0\0\2\0\x82\x2C"s,  // 0 and 300.
    "\1\0\0\0\2\1\0"s,
    "\1\0\0\0\1\0"s,
    "\1\0"s,
    "\11\0\0\1\1\2\2\3\3\4\4\5\5\6\6\7\7\10\10"s,
    "\11\1\xFF\x82\x2D\1\1\1\1\1\1"s,
    "\0"s,
};

std::string JoinPieces(int begin, int end) {
  std::string file;
  for (int i = begin; i < end; i++) file += kPieces[i];
  return file;
}

std::string Replace(Piece piece, const std::string& bytes) {
  return JoinPieces(0, piece) + bytes + JoinPieces(piece + 1, kEnd + 1);
}

/// The errors of a file that must be refused, without their common prefix.
std::vector<std::string> GetErrors(const std::string& file) {
  // New for each file, so that the list holds this file's errors alone.
  TestApplication application;
  EXPECT_FALSE(QvyFile(ToBytes(file)).HasSheets());
  std::vector<std::string> errors = application.GetErrors();
  for (std::string& error : errors) {
    constexpr std::string_view kBegin = "QvyFile: ";
    EXPECT_TRUE(error.starts_with(kBegin)) << error;
    error.erase(0, kBegin.size());
  }
  return errors;
}

// Copies the values, since spans can't be compared with ==. An empty cell throws here and so fails
// the test.
template <class T>
std::vector<T> ToVector(std::optional<std::span<const T>> array) {
  return {array.value().begin(), array.value().end()};
}

TEST(QvyFile, ReadsEveryTypeOfCell) {
  const QvyFile file(ToBytes(JoinPieces(0, kEnd + 1)));
  const Sheet& sheet = *file.GetAllSheets().at(0);
  EXPECT_EQ(sheet.GetUid(0), "a");
  EXPECT_EQ(sheet.GetBool(0, 1), true);
  EXPECT_EQ(sheet.GetInt(0, 2), 300);
  EXPECT_EQ(sheet.GetInt(0, 3), -5);
  EXPECT_EQ(sheet.GetFloat(0, 4), -2.5F);
  // The same cell, -2.5, read as other types: the integer loses its fraction, and the unsigned one
  // stops at 0.
  EXPECT_EQ(sheet.GetInt(0, 4), -2);
  EXPECT_EQ(sheet.GetUint(0, 4), 0U);
  // The byte \xFF is not valid UTF-8, so it is read as U+FFFD.
  EXPECT_EQ(ToVector(sheet.GetStringArray(0, 5)), (std::vector<std::string_view>{"b", "i\uFFFD"}));
  EXPECT_EQ(ToVector(sheet.GetIntArray(0, 6)), (std::vector{0, 300}));
  // The array holds the indexes 1 and 0, so its values come in the reverse order of the integer
  // table.
  EXPECT_EQ(ToVector(sheet.GetIntArray(0, 7)),
            (std::vector{std::numeric_limits<int32_t>::max(), -5}));
  EXPECT_EQ(ToVector(sheet.GetFloatArray(0, 8)), std::vector{-2.5F});
}

TEST(QvyFile, AcceptsUnknownTypesAndTrailingBytes) {
  TestApplication application;
  // Ends behind the uid column: 18 bytes up to the last text, 12 for three empty tables, 2 for the
  // sheet names, and 3 for the column count and the first column.
  const std::string head = kFirstVersion.substr(0, 35);
  const struct {
    const char* Name;
    std::string File;
    std::optional<int32_t> Value;
  } kCases[] = {
      {"the first version", kFirstVersion, 5},
      {"a number with bits beyond 32", head + "\2\2\2\4\xFF\xF0\x80\x80\x80\6\0"s, 5},
      {"an unknown type without values", head + "\11\2\2\4\0\0"s, std::nullopt},
      {"bytes behind the end", kFirstVersion + "??", 5},
  };
  for (const auto& [name, file, value] : kCases) {
    EXPECT_EQ(QvyFile(ToBytes(file)).GetAllSheets().at(0)->GetInt(0, 1), value) << name;
  }
  // A single warning for all four files: 2 extra bytes, at position 41 of 43. An unknown type
  // gives none while its cells are empty.
  EXPECT_EQ(application.GetWarnings(), std::vector{"QvyFile: trailing bytes found 2,41,43"s});
}

TEST(QvyFile, ReportsWhereAFileIsInvalid) {
  const std::string cells = "unable to parse sheet cells: a";
  const struct {
    std::string File;
    std::vector<std::string> Errors;
  } kCases[] = {
      {"", {"not enough bytes for signature", "invalid signature"}},
      {"QVY", {"not enough bytes for version", "unsupported version: -1"}},
      {Replace(kHead, "QvY\1"), {"invalid second signature byte", "invalid signature"}},
      {Replace(kHead, "QVY\2"), {"unsupported version 2 > 1", "unsupported version: 2"}},
      {Replace(kStrings, "\0\0\0\xFF"s),
       {"invalid string table size", "unable to parse string table"}},
      {"QVY\1\1\0\0\0\x81"s,
       {"not enough bytes for variable-length", "unable to decode string length",
        "unable to parse string table"}},
      {Replace(kStrings, "\1\0\0\0\x88\x80\x80\x80\0"s),
       {"invalid string length", "unable to parse string table"}},
      {Replace(kStrings, "\1\0\0\0\xFF\x7F"s),
       {"not enough bytes for string", "unable to parse string table"}},
      {JoinPieces(0, kFloats) + "\1",
       {"not enough bytes for dword", "invalid float table size", "unable to parse float table"}},
      {Replace(kStringArrays, "\1\0\0\0\1\11"s),
       {"invalid stringArray string index: 9:9", "unable to parse string array table"}},
      {Replace(kIntArrays, "\1\0\0\0\1\2"s),
       {"invalid rawIntArray int index: 2:2", "unable to parse raw int array table"}},
      {Replace(kFloatArrays, "\1\0\0\0\1\1"s),
       {"invalid floatArray float index: 1:1", "unable to parse float array table"}},
      {Replace(kNames, "\1\11"),
       {"invalid sheet string index: 9:9", "unable to parse sheet names"}},
      {Replace(kColumns, "\2\0\1\2\1"s),
       {"sheet a has two columns named b", "unable to parse sheet columns: a"}},
      {Replace(kColumns, "\0"s), {"cell count 9 is not a multiple of column count 0", cells}},
      {Replace(kColumns, "\1\11\0"s), {"unsupported column type", cells}},
      {Replace(kCells, "\10"), {"cell count 8 is not a multiple of column count 9", cells}},
      {Replace(kCells, "\11\12"), {"invalid cell String index: 10:9", cells}},
      {Replace(kCells, "\11\x80\0"s), {"invalid cell String index: 0:9", cells}},
      {Replace(kCells, "\11\1\1\1\3"), {"invalid raw int index: 3:2", cells}},
      {Replace(kNonNegativeArrays, "\0\0\0\0"s),
       {"invalid cell NonNegativeIntArray index: 1:0", cells}},
      {Replace(kEnd, ""),
       {"not enough bytes for final byte", "unable to parse final byte -1,107,107"}},
      {Replace(kEnd, "\1"), {"invalid final byte", "unable to parse final byte 0,108,108"}},
  };
  // The exact cause comes first, then the step that failed. Two cases depend on the encoding:
  // \x88\x80\x80\x80\0 is 8 << 28, negative as a 32-bit length, and \x80\0 is a zero in two bytes,
  // which is not taken for an empty cell.
  for (const auto& [file, errors] : kCases) EXPECT_EQ(GetErrors(file), errors);
}

TEST(QvyFile, ReservesNoMemoryForImpossibleCounts) {
  TestApplication application;
  for (int piece = kStrings; piece <= kCells; piece++) {
    // The largest possible count, or for cells the largest that fills whole rows.
    const std::string count = piece < kNames   ? "\xFF\xFF\xFF\x7F"
                              : piece < kCells ? "\x87\xFF\xFF\xFF\x7F"
                                               : "\x87\xFF\xFF\xFF\x7E";
    // The file ends right behind the count, so reserving memory for it up front would exceed the
    // limit below by far.
    const std::string file = JoinPieces(0, piece) + count;
    const AllocationCounter allocations;
    EXPECT_FALSE(QvyFile(ToBytes(file)).HasSheets());
    EXPECT_LT(allocations.GetBytes(), 1'000'000U) << "piece " << piece;
  }
  // The last file logs two errors. The first of them shows that its count, 2147483646 = 9 *
  // 238609294, passed the check for whole rows and that reading the cells failed.
  EXPECT_EQ(application.GetErrors().end()[-2], "QvyFile: not enough bytes for cell");

  // Refused for its size: an empty text takes one byte in the file, but 16 in memory.
  std::string empty_texts = JoinPieces(0, kStrings) + "\xFF\xFF\xFF\x7F"s;
  // Pads with zeros, each of them an empty text, to one byte above the limit.
  empty_texts.resize(QvyFile::MAX_BYTES + 1);
  const AllocationCounter allocations;
  EXPECT_FALSE(QvyFile(ToBytes(empty_texts)).HasSheets());
  EXPECT_LT(allocations.GetBytes(), 2 * empty_texts.size());
}

}  // namespace
}  // namespace Pellix
