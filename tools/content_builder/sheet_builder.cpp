/*
 * Turns tables of text into sheets with typed cells. `Add` looks up a table's sheet and columns in
 * the schema, finds or creates the row of each uid, and lets a `CellReader` convert the texts. The
 * values go to `sheets_`, while `indexes_` maps uids and schema positions to the rows and columns
 * there; the two must grow together, because lookups use the stored positions unchecked. `FillUp`
 * and `CheckFixedLengths` look at whole lists, so they belong after the last `Add`.
 */
#include "sheet_builder.h"

#include <algorithm>

#include "cell_reader.h"
#include "platform/text/format.h"

namespace Vantor {

using Pellix::Column;
using Pellix::ColumnSpec;
using Pellix::Format;
using Pellix::SheetIndex;
using Pellix::SheetSource;

namespace {

// A text has a size() too, but must count as a single value, not as a list of characters.
template <class T>
constexpr bool kIsList = !std::is_same_v<T, std::string> && requires(T value) {
  value.size();
};

/// 0 if the cell is not a list.
size_t CountEntries(const SheetSource::Cell& cell) {
  return std::visit(
      []<class T>(const T& value) -> size_t {
        if constexpr (kIsList<T>) return value.size();
        return 0;
      },
      cell);
}

/// Appends `entries` to `list`, which has the same type or is still missing.
void Append(const SheetSource::Cell& entries, SheetSource::Cell& list) {
  // A missing cell has no type yet and takes that of the entries.
  if (std::holds_alternative<std::monostate>(list)) {
    list = entries;
    return;
  }
  std::visit(
      [&]<class T>(T& known) {
        if constexpr (kIsList<T>) {
          // Throws if the two lists hold different types.
          const T& added = std::get<T>(entries);
          known.insert(known.end(), added.begin(), added.end());
        }
      },
      list);
}

// Cuts at the last colon: "gate.script:12" gives "gate.script", and a colon earlier in the path
// does no harm. The result points into `place`.
std::string_view GetFile(std::string_view place) { return place.substr(0, place.rfind(':')); }

}  // namespace

void SheetBuilder::Add(SourceTable added) {
  // The table is kept so that `FindCellPlace` can search it later. It is stored before its rows
  // are read, so a cell that is set twice within one table is found as well.
  const SourceTable& table = tables_.emplace_back(std::move(added));
  const std::optional<SheetIndex> sheet = FindSheet(schema_, table.Sheet);
  if (!sheet) return problems_->Add(table.Place, "there is no sheet named " + table.Sheet);
  Index& index = FindOrAddSheet(*sheet);
  const std::vector<std::optional<Column>> columns = FindColumns(table, *sheet);

  std::string uid;
  for (const SourceTable::Row& line : table.Rows) {
    // In a table of entries, a line without a uid continues the row above it. In other tables,
    // each line needs its own.
    if (!table.HasEntries || !line.Cells[0].empty()) uid = Unescape(line.Cells[0]);
    if (uid.empty()) {
      problems_->Add(line.Place, "the row has no uid");
      continue;
    }
    const size_t row = FindOrAddRow(index, uid, line.Place);
    for (size_t i = 0; i < columns.size(); i++) {
      const std::string& text = line.Cells[i + 1];
      // An empty text in a table of entries is still an entry, which keeps parallel lists aligned.
      // Elsewhere it means that this table says nothing about the cell.
      if (!columns[i] || (text.empty() && !table.HasEntries)) continue;
      AddCell(row, *columns[i], text, line.Place, table.HasEntries);
    }
  }
}

void SheetBuilder::AddTexts(const std::string& uid, Column list, const std::set<std::string>& texts,
                            const std::string& place) {
  const size_t row = FindOrAddRow(FindOrAddSheet(list.Sheet), uid, place);
  // Without texts, the row is still created, but the column is not.
  if (texts.empty()) return;
  const size_t position = FindOrAddColumn(list);
  // Fetched only after the column exists, since adding a column can move the cells of a row.
  SheetSource::Cell& cell = sheets_[FindOrAddSheet(list.Sheet).Sheet].Rows[row][position];
  std::vector<std::string> all;
  if (const auto* known = std::get_if<std::vector<std::string>>(&cell)) all = *known;
  for (const std::string& text : texts) {
    if (std::ranges::find(all, text) == all.end()) all.push_back(text);
  }
  cell = std::move(all);
}

std::vector<std::optional<Column>> SheetBuilder::FindColumns(const SourceTable& table,
                                                             SheetIndex sheet) {
  std::vector<std::optional<Column>> columns;
  for (const std::string& name : table.Columns) {
    std::optional<Column> column = FindColumn(schema_, sheet, name);
    // Position 0 is refused because the first column of a sheet is reserved for the uid.
    if (!column || column->Position == 0) {
      problems_->Add(table.Place, Format("{0} has no column named {1}", table.Sheet, name));
      column.reset();
    } else if (table.HasEntries && !GetSpec(schema_, *column).Type.IsList) {
      problems_->Add(table.Place, Format("{0} in {1} is no list", name, table.Sheet));
      column.reset();
    }
    // Unusable columns are kept as empty values, so that column i still belongs to cell i + 1 of a
    // line.
    columns.push_back(column);
  }
  return columns;
}

SheetBuilder::Index& SheetBuilder::FindOrAddSheet(SheetIndex sheet) {
  const auto [index, is_new] = indexes_.try_emplace(sheet.Value);
  if (is_new) {
    index->second.Sheet = sheets_.size();
    const std::string name(GetSpec(schema_, sheet).Name);
    // Cell 0 of each row holds the uid. This column isn't entered in `Index::Columns`, so
    // `FindCell` doesn't find it.
    sheets_.push_back({.Name = name, .Columns = {{"Uid"}}, .Rows = {}});
  }
  return index->second;
}

size_t SheetBuilder::FindOrAddColumn(Column column) {
  Index& index = FindOrAddSheet(column.Sheet);
  SheetSource& sheet = sheets_[index.Sheet];
  // The current number of columns becomes the position of the new one: in a sheet with just the
  // uid, the first added column gets 1.
  const auto [known, is_new] = index.Columns.try_emplace(column.Position, sheet.Columns.size());
  if (is_new) {
    const ColumnSpec& spec = GetSpec(schema_, column);
    sheet.Columns.push_back({std::string(spec.Name), spec.Type.Holds, spec.Type.IsList});
    // Gives existing rows an empty cell for the new column, so that its position is valid in each
    // of them.
    for (std::vector<SheetSource::Cell>& row : sheet.Rows) row.emplace_back();
  }
  return known->second;
}

size_t SheetBuilder::FindOrAddRow(Index& index, const std::string& uid, const std::string& place) {
  SheetSource& sheet = sheets_[index.Sheet];
  const auto [known, is_new] = index.Rows.try_emplace(uid, sheet.Rows.size());
  if (is_new) {
    // The new row gets an empty cell for each known column. `RowPlaces` grows in the same step, as
    // both are accessed by the same row number.
    sheet.Rows.emplace_back(sheet.Columns.size())[0] = uid;
    index.RowPlaces.push_back(place);
    references_->AddRow(sheet.Name, uid);
  }
  return known->second;
}

void SheetBuilder::AddCell(size_t row, Column column, const std::string& text,
                           const std::string& place, bool is_entry) {
  // Must come before `cells` is taken, because a new column appends to the rows and can invalidate
  // references to cells.
  const size_t position = FindOrAddColumn(column);
  Index& index = FindOrAddSheet(column.Sheet);
  std::vector<SheetSource::Cell>& cells = sheets_[index.Sheet].Rows[row];
  const CellName name = NameCell(std::get<std::string>(cells[0]), column, place);
  const CellReader reader(&GetSpec(schema_, column).Type, &name, references_, problems_);
  if (is_entry) {
    std::vector<std::string>& places = index.EntryPlaces[{row, position}];
    // Skips the entries of a copied file, which would only cause more problems.
    if (!places.empty() && IsCopy(places[0], place)) return;
    Append(reader.ReadEntry(text), cells[position]);
    places.push_back(place);
    return;
  }
  // The later value replaces the earlier one. A row is reported at most once, however many of its
  // cells are repeated.
  if (!std::holds_alternative<std::monostate>(cells[position]) &&
      index.RepeatedRows.insert(row).second) {
    ReportRepeated(name, FindCellPlace(std::get<std::string>(cells[0]), column));
  }
  cells[position] = reader.Read(text);
}

void SheetBuilder::ReportRepeated(const CellName& cell, const std::string& first_place) {
  if (IsCopy(first_place, cell.Place)) return;
  std::string what = "the cell has been set before, in " + first_place;
  if (GetFile(first_place) != GetFile(cell.Place)) {
    // Remembers the two files in this order, so that a copied file with 50 rows causes one report
    // instead of 50. Repeats within a single file are not remembered, and each such row gets its
    // own report.
    copies_.emplace(GetFile(first_place), GetFile(cell.Place));
    what += "; if one file is a copy of the other, all its rows need new names";
  }
  cell.Report(what, *problems_);
}

bool SheetBuilder::IsCopy(const std::string& first_place, const std::string& place) const {
  // Saves building two strings for each entry as long as no copies are known.
  if (copies_.empty()) return false;
  return copies_.contains({std::string(GetFile(first_place)), std::string(GetFile(place))});
}

// Searches the tables in the order in which they were added, so the first hit is the earliest.
// This is slow, but only needed for reports.
const std::string& SheetBuilder::FindCellPlace(const std::string& uid, Column column) const {
  for (const SourceTable& table : tables_) {
    const auto name = std::ranges::find(table.Columns, GetName(column));
    if (table.Sheet != GetSpec(schema_, column.Sheet).Name || name == table.Columns.end()) continue;
    const auto cell = static_cast<size_t>(name - table.Columns.begin()) + 1;
    for (const SourceTable::Row& line : table.Rows) {
      // Continuation lines in a table of entries have no uid and don't match, in which case the
      // row's place may be all that can be given.
      if (Unescape(line.Cells[0]) == uid && !line.Cells[cell].empty()) return line.Place;
    }
  }
  return GetPlace(uid, column.Sheet);
}

void SheetBuilder::CheckFixedLengths() const {
  for (const auto& [sheet, index] : indexes_) {
    for (const auto& [position, place_in_file] : index.Columns) {
      const Column column = {SheetIndex(sheet), position};
      const size_t expected = GetSpec(schema_, column).Type.Length;
      if (expected == 0) continue;
      for (const auto& [uid, row] : index.Rows) {
        const size_t length = CountEntries(sheets_[index.Sheet].Rows[row][place_in_file]);
        // An empty or missing list is allowed, whatever length the schema demands.
        if (length == 0 || length == expected) continue;
        NameCell(uid, column, index.RowPlaces[row])
            .Report(Format("the list must have {0} entries, not {1}", expected, length),
                    *problems_);
      }
    }
  }
}

// `lists` must not be empty, and its columns must all belong to the same sheet.
void SheetBuilder::FillUp(std::span<const Column> lists) {
  const Index* index = FindIndex(lists[0].Sheet);
  if (!index) return;
  std::vector<size_t> positions;
  std::vector<SheetSource::Cell> fillers;
  const CellName no_name;
  for (const Column list : lists) {
    // Adds all columns before the loop over the rows, since that lengthens the rows. `index` stays
    // valid, as the sheet exists already.
    positions.push_back(FindOrAddColumn(list));
    const CellReader reader(&GetSpec(schema_, list).Type, &no_name, references_, problems_);
    fillers.push_back(reader.ReadEntry(""));
  }
  for (std::vector<SheetSource::Cell>& row : sheets_[index->Sheet].Rows) {
    // Lists with 3, 1 and 0 entries all end up with 3. If all are missing, the length is 0 and
    // they stay missing.
    size_t length = 0;
    for (const size_t position : positions) length = std::max(length, CountEntries(row[position]));
    for (size_t i = 0; i < positions.size(); i++) {
      while (CountEntries(row[positions[i]]) < length) Append(fillers[i], row[positions[i]]);
    }
  }
}

std::vector<std::string> SheetBuilder::GetUids(SheetIndex sheet) const {
  std::vector<std::string> uids;
  if (const Index* index = FindIndex(sheet)) {
    for (const auto& row : sheets_[index->Sheet].Rows) {
      uids.push_back(std::get<std::string>(row[0]));
    }
  }
  return uids;
}

size_t SheetBuilder::GetLength(std::string_view uid, Column column) const {
  const SheetSource::Cell* cell = FindCell(uid, column);
  return cell ? CountEntries(*cell) : 0;
}

size_t SheetBuilder::CountWrittenEntries(std::string_view uid, Column column) const {
  std::set<std::string> places;
  for (size_t i = 0; i < GetLength(uid, column); i++) places.insert(GetPlace(uid, column, i));
  // The entries of a single cell share a place.
  return places.size() > 1 ? places.size() : GetLength(uid, column);
}

CellName SheetBuilder::NameRow(std::string_view uid, SheetIndex sheet) const {
  return {GetPlace(uid, sheet), Format("{0} in {1}", uid, GetSpec(schema_, sheet).Name)};
}

CellName SheetBuilder::NameCell(std::string_view uid, Column column,
                                const std::string& place) const {
  return {place, Format("{0} of {1}", GetName(column), NameRow(uid, column.Sheet).Name)};
}

// The sheet and the row must exist, as neither lookup is checked.
const std::string& SheetBuilder::GetPlace(std::string_view uid, SheetIndex sheet) const {
  const Index& index = *FindIndex(sheet);
  return index.RowPlaces[index.Rows.find(uid)->second];
}

const std::string& SheetBuilder::GetPlace(std::string_view uid, Column column, size_t entry) const {
  const Index& index = *FindIndex(column.Sheet);
  const auto places =
      index.EntryPlaces.find({index.Rows.find(uid)->second, index.Columns.at(column.Position)});
  // Entries from `FillUp` or `AddTexts` have no place of their own and get the row's.
  if (places == index.EntryPlaces.end() || entry >= places->second.size()) {
    return GetPlace(uid, column.Sheet);
  }
  return places->second[entry];
}

const SheetBuilder::Index* SheetBuilder::FindIndex(SheetIndex sheet) const {
  const auto found = indexes_.find(sheet.Value);
  return found == indexes_.end() ? nullptr : &found->second;
}

// The pointer is valid only until a sheet, row or column is added.
const SheetSource::Cell* SheetBuilder::FindCell(std::string_view uid, Column column) const {
  const Index* index = FindIndex(column.Sheet);
  if (!index) return nullptr;
  const auto row = index->Rows.find(uid);
  const auto position = index->Columns.find(column.Position);
  if (row == index->Rows.end() || position == index->Columns.end()) return nullptr;
  return &sheets_[index->Sheet].Rows[row->second][position->second];
}

}  // namespace Vantor
