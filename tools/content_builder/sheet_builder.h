#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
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
  void AddRow(std::string_view sheet, std::string_view uid) {
    rows_[std::string(sheet)].emplace(uid);
  }
  void Add(const CellName& cell, std::string_view sheet, std::string_view uid) {
    references_.push_back({cell, std::string(sheet), std::string(uid)});
  }

  void Check(Problems& problems) const;

 private:
  struct Reference {
    CellName Cell;
    std::string Sheet;
    std::string Uid;
  };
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

  const std::vector<Pellix::SheetSource>& GetSheets() const { return sheets_; }
  /// Where a row was first written.
  const std::string& GetPlace(std::string_view sheet, std::string_view uid) const;

 private:
  /// What stands where in a sheet.
  struct Index {
    size_t Sheet;
    std::map<std::string, size_t, std::less<>> Rows;
    std::map<std::string, size_t, std::less<>> Columns;
    std::vector<std::string> RowPlaces;
  };

  Index& FindOrAddSheet(const Pellix::SheetSpec& spec);
  size_t FindOrAddColumn(Index& index, const Pellix::ColumnSpec& column);
  Pellix::SheetSource::Cell ReadCell(const Pellix::ColumnType& type, std::string_view text,
                                     const CellName& name);
  std::string ReadString(const Pellix::ColumnType& type, std::string text, const CellName& name);

  Pellix::Schema schema_;
  References* references_;
  Problems* problems_;
  std::vector<Pellix::SheetSource> sheets_;
  std::map<std::string, Index, std::less<>> indexes_;
};

}  // namespace Vantor
