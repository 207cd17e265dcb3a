/*
 * Replays a series of patches through both the content database and a plain model, and aborts if
 * the two differ. `Fuzz` cuts the input into files, gives each to `ApplyPatch`, and adds the
 * sheets of its own parsed copy to one `PlainSheet` per sheet name. Once the input is used up,
 * `CheckSheet` compares the rows, order and lookups of each sheet in the schema, and `CheckCell`
 * compares the values.
 */
#include <algorithm>
#include <bit>
#include <cstdlib>
#include <map>
#include <set>

#include "content/content_database.h"
#include "content/qvy_file.h"
#include "content/schema/game_schema.h"
#include "content/sheet.h"
#include "core/logging/debug.h"
#include "core/logging/engine_log_appender.h"
#include "fuzz.h"

namespace Pellix {
namespace {

void Require(bool holds) {
  if (!holds) std::abort();
}

/// Compares floats by their bits, since files can contain NaN.
struct IsSame {
  bool operator()(float a, float b) const {
    return std::bit_cast<uint32_t>(a) == std::bit_cast<uint32_t>(b);
  }
  bool operator()(const auto& a, const auto& b) const { return a == b; }
};

/// The row of a uid in one of the patches.
struct Version {
  std::shared_ptr<const Sheet> Cells;
  int Row;
};

/// A simple reference implementation of patches: keeps each uid's rows, and searches columns by
/// name.
struct PlainSheet {
  std::vector<std::string_view> Uids;                         // In the order of arrival.
  std::map<std::string_view, std::vector<Version>> Versions;  // The newest first.

  void Add(const std::shared_ptr<const Sheet>& sheet) {
    std::set<std::string_view> seen;
    for (int row = 0; row < sheet->GetRowCount(); row++) {
      const std::optional<std::string_view> uid = sheet->GetUid(row);
      // Skips rows without a uid, and repeats within one sheet: of the uids a, b, a only rows 0
      // and 1 count.
      if (!uid || !seen.insert(*uid).second) continue;
      std::vector<Version>& versions = Versions[*uid];
      // A later patch to a known uid doesn't move it.
      if (versions.empty()) Uids.push_back(*uid);
      versions.insert(versions.begin(), {sheet, row});
    }
  }
};

void CheckCell(const Row& row, Column column, std::string_view name,
               const std::vector<Version>& versions) {
  // Returns the first value found from the newest version to the oldest, so a patch without a
  // value lets the older one through. Each sheet is searched for the column's name, as the index
  // may differ between patches.
  const auto expect = [&]<class T>(std::optional<T> (Sheet::*read)(int, int) const) {
    for (const auto& [cells, index] : versions) {
      if (const auto value = (*cells.*read)(index, cells->FindColumn(name))) return value;
    }
    return std::optional<T>();
  };
  // A missing array counts as an empty one.
  const auto is_same = []<class T>(std::span<T> array, std::optional<std::span<T>> expected) {
    return std::ranges::equal(array, expected.value_or(std::span<T>()), IsSame());
  };
  Require(row.GetString(column) == expect(&Sheet::GetString));
  // Both sides get the same default, so an absent cell must yield just what the caller passed.
  Require(row.GetBool(column, true) == expect(&Sheet::GetBool).value_or(true));
  Require(row.GetInt(column, -7) == expect(&Sheet::GetInt).value_or(-7));
  Require(row.GetUint(column, 7) == expect(&Sheet::GetUint).value_or(7));
  Require(IsSame()(row.GetFloat(column, 7), expect(&Sheet::GetFloat).value_or(7)));
  Require(is_same(row.GetStringArray(column), expect(&Sheet::GetStringArray)));
  Require(is_same(row.GetIntArray(column), expect(&Sheet::GetIntArray)));
  Require(is_same(row.GetFloatArray(column), expect(&Sheet::GetFloatArray)));
}

void CheckSheet(const ContentDatabase& content, SheetIndex sheet, const PlainSheet& plain) {
  const ContentDatabase::Rows& rows = content.GetRows(sheet);
  Require(std::ranges::equal(rows, plain.Uids, {}, &Row::GetUid));
  Require(!content.HasUid(sheet, ""));
  const std::span<const ColumnSpec> columns = GetSpec(content.GetSchema(), sheet).Columns;
  for (const Row& row : rows) {
    const std::vector<Version>& versions = plain.Versions.at(row.GetUid());
    // Compares addresses: the lookup must lead to this very row, not to a copy.
    Require(&content.GetRow(sheet, row.GetUid()) == &row);
    // Column 0 holds the uid, so the loop below starts at 1.
    Require(row.GetString({sheet, 0}) == row.GetUid());
    Require(plain.Uids.at(static_cast<size_t>(row.GetOrder())) == row.GetUid());
    for (size_t i = 1; i < columns.size(); i++) {
      CheckCell(row, {sheet, static_cast<int32_t>(i)}, columns[i].Name, versions);
    }
  }
}

}  // namespace

/// The input is a series of sheet files, each of which begins with its signature. Applied as
/// patches, they must give the same as the reference: a refused file has no effect.
void Fuzz(ByteView input) {
  Debug::RemoveLogAppender(EngineLogAppender::GetInstance());
  const Schema schema = Vantor::GetGameSchema();
  ContentDatabase content(schema);
  std::map<std::string_view, PlainSheet> plain;
  std::vector<QvyFile> files;
  for (std::string_view rest = AsText(input); !rest.empty();) {
    // Searches from 1 to pass over the file's own signature: "QVY1QVY2" is cut at 4, into "QVY1"
    // and "QVY2". Without another signature, the file takes the rest.
    const std::string_view file = rest.substr(0, rest.find("QVY", 1));
    rest.remove_prefix(file.size());
    const QvyFile& patch = files.emplace_back(ToBytes(file));
    Require(content.ApplyPatch(ToBytes(file)) == patch.HasSheets());
    for (const auto& sheet : patch.GetAllSheets()) plain[sheet->GetName()].Add(sheet);
  }
  for (size_t i = 0; i < schema.size(); i++) {
    // Adds an empty model for a sheet that no patch has touched; the database must then have no
    // rows for it either.
    CheckSheet(content, SheetIndex(static_cast<int32_t>(i)), plain[schema[i].Name]);
  }
}

}  // namespace Pellix
