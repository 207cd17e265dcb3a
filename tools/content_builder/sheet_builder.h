#pragma once

#include <map>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "content/schema.h"
#include "content/sheet_writer.h"
#include "source_table.h"

namespace Vantor {

/// Where a cell stands, for problems.
struct CellName {
  std::string Place;  // As an editor finds it.
  std::string Name;   // "Role of charRook"
};

/// What cells say about rows of other sheets. It can be checked only when all are known.
class References {
 public:
  /// `outer`, which must live longer, knows the rows that many files may name.
  explicit References(const References* outer = nullptr) : outer_(outer) {}

  void AddRow(std::string_view sheet, std::string_view uid) {
    rows_[std::string(sheet)].emplace(uid);
  }
  /// One of the sheets must have the row; empty names don't count.
  void Add(const CellName& cell, std::span<const std::string_view> sheets, std::string_view uid) {
    references_.push_back({cell, {sheets.begin(), sheets.end()}, std::string(uid)});
  }

  void Check(Problems& problems) const;

 private:
  struct Reference {
    CellName Cell;
    std::vector<std::string_view> Sheets;
    std::string Uid;
  };

  bool HasRow(std::string_view sheet, std::string_view uid) const;

  const References* outer_;
  std::map<std::string, std::set<std::string, std::less<>>, std::less<>> rows_;
  std::vector<Reference> references_;
};

/// Makes the sheets of one file from tables. A sheet may be spread over several, by rows and by
/// columns, so that no line gets long.
class SheetBuilder {
 public:
  /// All are lent for as long as this lives.
  SheetBuilder(Pellix::Schema schema, References* references, Problems* problems)
      : schema_(schema), references_(references), problems_(problems) {}

  void Add(const SourceTable& table);
  /// Lists that belong together get the length of the longest in each row, filled up with empty
  /// texts and 0, so that sources may leave out what says nothing.
  void FillUp(std::span<const Pellix::Column> lists);

  const std::vector<Pellix::SheetSource>& GetSheets() const { return sheets_; }
  std::vector<std::string> GetUids(Pellix::SheetIndex sheet) const;
  /// A text or list; empty where the row or the cell is missing.
  template <class T>
  T Get(std::string_view uid, Pellix::Column column) const {
    const Pellix::SheetSource::Cell* cell = FindCell(uid, column);
    const T* value = cell ? std::get_if<T>(cell) : nullptr;
    return value ? *value : T();
  }

  /// 0 for what is no list or not there.
  size_t GetLength(std::string_view uid, Pellix::Column column) const;
  std::string_view GetName(Pellix::Column column) const {
    return GetSpec(column.Sheet).Columns[static_cast<size_t>(column.Position)].Name;
  }

  /// Where a row was first written.
  const std::string& GetPlace(std::string_view uid, Pellix::SheetIndex sheet) const;
  /// Where an entry of a list was written.
  const std::string& GetPlace(std::string_view uid, Pellix::Column column, size_t entry) const;

 private:
  /// What stands where in a sheet.
  struct Index {
    size_t Sheet;
    std::map<std::string, size_t, std::less<>> Rows;
    std::map<std::string, size_t, std::less<>> Columns;
    std::vector<std::string> RowPlaces;
    /// Of lists that are written one entry a line, by row and column.
    std::map<std::pair<size_t, size_t>, std::vector<std::string>> EntryPlaces;
  };

  Index& FindOrAddSheet(const Pellix::SheetSpec& spec);
  size_t FindOrAddColumn(Index& index, const Pellix::ColumnSpec& column);
  size_t FindOrAddRow(Index& index, const std::string& uid, const std::string& place);
  void SetCell(const Pellix::ColumnSpec& column, const std::string& text, const CellName& name,
               Pellix::SheetSource::Cell& cell);
  void AddEntry(const Pellix::ColumnSpec& column, const std::string& text, const CellName& name,
                Pellix::SheetSource::Cell& list);

  /// `texts`: the entries of a list, or a plain cell's only text.
  Pellix::SheetSource::Cell ReadCell(const Pellix::ColumnType& type,
                                     const std::vector<std::string>& texts, const CellName& name);
  std::string ReadString(const Pellix::ColumnType& type, std::string text, const CellName& name);
  void CheckFormula(const std::string& formula, const CellName& name);

  const Pellix::SheetSpec& GetSpec(Pellix::SheetIndex sheet) const {
    return schema_[static_cast<size_t>(sheet.Value)];
  }
  const Pellix::SheetSource::Cell* FindCell(std::string_view uid, Pellix::Column column) const;

  Pellix::Schema schema_;
  References* references_;
  Problems* problems_;
  std::vector<Pellix::SheetSource> sheets_;
  std::map<std::string, Index, std::less<>> indexes_;
};

}  // namespace Vantor
