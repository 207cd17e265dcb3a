#pragma once

#include <algorithm>
#include <deque>
#include <map>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "content/schema.h"
#include "content/sheet_writer.h"
#include "problems.h"
#include "references.h"
#include "source_table.h"

namespace Vantor {

/// Makes the sheets of one file from tables. A sheet may be spread over several tables, by rows and
/// by columns, so that no line gets long.
class SheetBuilder {
 public:
  /// All arguments must outlive this.
  SheetBuilder(Pellix::Schema schema, References* references, Problems* problems)
      : schema_(schema), references_(references), problems_(problems) {}

  void Add(SourceTable table);
  /// Adds `texts` to a list, except for those that it already has. Doesn't check the texts.
  /// `place`: where the row comes from, if it is new.
  void AddTexts(const std::string& uid, Pellix::Column list, const std::set<std::string>& texts,
                const std::string& place);
  /// Reports non-empty lists of the wrong length for the schema. Call it after the last `Add`.
  void CheckFixedLengths() const;
  /// In each row, extends parallel lists to the length of the longest one, with empty texts and 0,
  /// so that sources may leave out whole lists.
  void FillUp(std::span<const Pellix::Column> lists);

  const std::vector<Pellix::SheetSource>& GetSheets() const { return sheets_; }
  std::vector<std::string> GetUids(Pellix::SheetIndex sheet) const;
  /// A cell's value; empty, 0 or false if the row or the cell is missing.
  template <class T>
  T Get(std::string_view uid, Pellix::Column column) const {
    const Pellix::SheetSource::Cell* cell = FindCell(uid, column);
    const T* value = cell ? std::get_if<T>(cell) : nullptr;
    return value ? *value : T();
  }

  /// Whether the cell has a value, even if it is 0.
  bool Has(std::string_view uid, Pellix::Column column) const {
    const Pellix::SheetSource::Cell* cell = FindCell(uid, column);
    return cell && !std::holds_alternative<std::monostate>(*cell);
  }
  /// 0 if the cell is missing or not a list.
  size_t GetLength(std::string_view uid, Pellix::Column column) const;
  /// Like `GetLength`, without the entries that `RepeatRows` has added to a list of several lines.
  size_t CountWrittenEntries(std::string_view uid, Pellix::Column column) const;
  std::string_view GetName(Pellix::Column column) const { return GetSpec(schema_, column).Name; }

  /// Names a row in reports of problems. The row must exist.
  CellName NameRow(std::string_view uid, Pellix::SheetIndex sheet) const;
  /// Where a row was first written.
  const std::string& GetPlace(std::string_view uid, Pellix::SheetIndex sheet) const;
  /// Where an entry of a list was written. The row's place if the list was written in one cell.
  const std::string& GetPlace(std::string_view uid, Pellix::Column column, size_t entry) const;

 private:
  /// Finds a sheet's rows and columns in `sheets_`, and the places where they were written.
  struct Index {
    size_t Sheet;
    std::map<std::string, size_t, std::less<>> Rows;
    std::map<int32_t, size_t> Columns;  // By their position in the schema.
    std::vector<std::string> RowPlaces;
    /// The places of list entries that are written one a line, by row and column.
    std::map<std::pair<size_t, size_t>, std::vector<std::string>> EntryPlaces;
    std::set<size_t> RepeatedRows;  // Rows with a cell that has been set twice.
  };

  /// Finds the table's columns in the schema. Unusable ones are reported, and empty in the result.
  std::vector<std::optional<Pellix::Column>> FindColumns(const SourceTable& table,
                                                         Pellix::SheetIndex sheet);
  Index& FindOrAddSheet(Pellix::SheetIndex sheet);
  size_t FindOrAddColumn(Pellix::Column column);
  size_t FindOrAddRow(Index& index, const std::string& uid, const std::string& place);
  void AddCell(size_t row, Pellix::Column column, const std::string& text, const std::string& place,
               bool is_entry);
  void ReportRepeated(const CellName& cell, const std::string& first_place);
  /// Whether the file of `place` was reported as a possible copy of the file of `first_place`.
  bool IsCopy(const std::string& first_place, const std::string& place) const;
  /// Where a cell was first set. May be the row's place if the cell is written one entry a line.
  const std::string& FindCellPlace(const std::string& uid, Pellix::Column column) const;

  /// Null if there is no such sheet yet.
  const Index* FindIndex(Pellix::SheetIndex sheet) const;
  const Pellix::SheetSource::Cell* FindCell(std::string_view uid, Pellix::Column column) const;
  CellName NameCell(std::string_view uid, Pellix::Column column, const std::string& place) const;

  Pellix::Schema schema_;
  References* references_;
  Problems* problems_;
  std::deque<SourceTable> tables_;
  std::vector<Pellix::SheetSource> sheets_;  // Each row has a cell for each column at all times.
  std::map<int32_t, Index> indexes_;         // By sheet index.
  std::set<std::pair<std::string, std::string>> copies_;  // Pairs of files that set the same cell.
};

/// A patch together with the older patches below it, as the game will read them.
struct LayeredPatch {
  const SheetBuilder& Top;
  std::span<const SheetBuilder> Below;  // The oldest first.

  /// The newest patch in which the cell has a value; null if there is none.
  const SheetBuilder* Find(std::string_view uid, Pellix::Column column) const {
    if (Top.Has(uid, column)) return &Top;
    const auto says = [&](const SheetBuilder& patch) { return patch.Has(uid, column); };
    const auto older = std::find_if(Below.rbegin(), Below.rend(), says);
    return older != Below.rend() ? &*older : nullptr;
  }
  template <class T = std::string>
  T Get(std::string_view uid, Pellix::Column column) const {
    const SheetBuilder* patch = Find(uid, column);
    return patch ? patch->Get<T>(uid, column) : T();
  }
  std::set<std::string> GetUids(Pellix::SheetIndex sheet) const {
    std::set<std::string> uids;
    const auto add = [&](const SheetBuilder& patch) {
      for (std::string& uid : patch.GetUids(sheet)) uids.insert(std::move(uid));
    };
    add(Top);
    std::ranges::for_each(Below, add);
    return uids;
  }
};

}  // namespace Vantor
