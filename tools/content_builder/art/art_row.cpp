/*
 * Turns the rows of a source table into ArtRow objects, which carry the uid downwards, and finds
 * their cells by column name.
 */
#include "art/art_row.h"

#include <algorithm>

namespace Vantor {

std::vector<ArtRow> ArtRow::GetAll(const SourceTable& table, Problems* problems) {
  std::vector<ArtRow> rows;
  std::string uid;
  for (const SourceTable::Row& row : table.Rows) {
    if (!row.Cells[0].empty()) uid = row.Cells[0];
    rows.push_back(ArtRow(&table, &row, uid, problems));
    if (uid.empty()) rows.back().Report("a row needs a name");
  }
  return rows;
}

std::string ArtRow::GetText(std::string_view column) const {
  const auto found = std::ranges::find(table_->Columns, column);
  if (found == table_->Columns.end()) return "";
  // Cell 0 holds the uid, so the first of the columns belongs to cell 1.
  return Unescape(row_->Cells[found - table_->Columns.begin() + 1]);
}

}  // namespace Vantor
