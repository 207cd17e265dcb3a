#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "content/schema.h"
#include "problems.h"

namespace Vantor {

/// References of cells to rows. They are checked once all rows are known.
class References {
 public:
  /// `outer`: the rows that all files may name; must outlive this. `place`: says in error messages
  /// where the rows of this object are, such as a map's name.
  explicit References(const References* outer = nullptr, std::string place = "")
      : outer_(outer), place_(std::move(place)) {}

  void AddRow(std::string_view sheet, std::string_view uid) {
    rows_[std::string(sheet)].emplace(uid);
  }
  /// Requires that one of the sheets that `type` refers to has the row `uid`.
  void Add(const CellName& cell, const Pellix::ColumnType& type, std::string_view uid);

  // These copy from `others`.

  void AddRowsOf(const References& others);
  void AddReferencesOf(const References& others);

  void Check(Problems& problems) const;

  bool HasRow(std::string_view sheet, std::string_view uid) const;
  /// The rows of a sheet that the references name.
  std::set<std::string> GetNamed(std::string_view sheet) const;

 private:
  struct Reference {
    CellName Cell;
    std::vector<std::string> Sheets;
    std::string Uid;
  };

  const References* outer_;
  std::string place_;
  std::map<std::string, std::set<std::string, std::less<>>, std::less<>> rows_;
  std::vector<Reference> references_;
};

}  // namespace Vantor
