/*
 * Reads typed values out of a table of 32-bit cells. Every getter relies on `GetCell`, which pairs
 * a cell's value with the type of its column and yields 0, the mark of an empty cell, for places
 * outside the sheet. Other values hold either a number itself or an index, increased by one, into
 * the tables in `tables_`. Returned views and spans point into those tables or into `converted_`,
 * so they must not outlive them. Const reads may change `converted_` and `reported_columns_`, so
 * threads that share a sheet need a lock.
 */
#include "content/sheet.h"

#include "core/logging/debug.h"
#include "platform/math/numbers.h"

namespace Pellix {

// The row count uses the members, since the parameters have been moved from by then; this relies
// on `row_count_` being declared after `columns_` and `cells_`. An incomplete last row is left
// out: 13 cells in 5 columns make 2 rows.
Sheet::Sheet(std::string_view name, std::vector<ColumnInfo> columns, std::vector<uint32_t> cells,
             std::shared_ptr<const SheetTables> tables)
    : name_(name),
      columns_(std::move(columns)),
      cells_(std::move(cells)),
      row_count_(columns_.empty() ? 0 : static_cast<int>(cells_.size() / columns_.size())),
      tables_(std::move(tables)) {}

int Sheet::FindColumn(std::string_view name) const {
  // If two columns have the same name, the first one wins. A result of -1 may be passed on to the
  // getters, which then return nothing.
  for (size_t i = 0; i < columns_.size(); i++) {
    if (columns_[i].Name == name) return static_cast<int>(i);
  }
  return -1;
}

std::optional<std::string_view> Sheet::GetUid(int row) const {
  const Cell cell = GetCell(row, 0);
  // Uids may be numbers, which deserve no warning.
  const std::optional<std::string_view> uid =
      cell.Type == CellType::String ? GetString(row, 0) : GetNumberAsText(row, 0);
  // An empty text is no uid either, though its cell isn't empty; the two cases differ only in the
  // warning.
  if (uid && !uid->empty()) return uid;
  Debug::LogWarningFormat(uid ? "Ignoring empty row {0} uid in sheet {1}"
                              : "Unable to get uid for row {0} in sheet {1}",
                          static_cast<size_t>(row) * columns_.size(), name_);
  return std::nullopt;
}

std::optional<std::string_view> Sheet::GetString(int row, int column) const {
  const Cell cell = GetCell(row, column);
  if (cell.Value == 0) return std::nullopt;
  if (cell.Type == CellType::String) return tables_->Strings[cell.GetTableIndex()];
  // Lists give no text and no warning here, since `GetNumberAsText` only converts bools and
  // numbers.
  const std::optional<std::string_view> text = GetNumberAsText(row, column);
  if (text) {
    const char* kind = cell.Type == CellType::Boolean ? "a bool"
                       : cell.Type == CellType::Float ? "a float"
                                                      : "an int";
    Debug::LogWarningFormat("Sheet {0} Column {1} is {2}, not a string", name_,
                            columns_[static_cast<size_t>(column)].Name, kind);
  }
  return text;
}

std::optional<std::string_view> Sheet::GetNumberAsText(int row, int column) const {
  const Cell cell = GetCell(row, column);
  if (cell.Value == 0) return std::nullopt;
  std::string text;
  switch (cell.Type) {
    case CellType::Boolean:
      // Bools are stored increased by one as well: 1 is false, 2 is true.
      text = Numbers::ToText(cell.Value != 1);
      break;
    case CellType::NonNegativeInt:
    case CellType::RawInt:
      text = Numbers::ToText(cell.GetNumber());
      break;
    case CellType::Float:
      text = Numbers::ToText(tables_->Floats[cell.GetTableIndex()]);
      break;
    default:
      return std::nullopt;
  }
  const size_t index = static_cast<size_t>(row) * columns_.size() + static_cast<size_t>(column);
  // If the cell was converted before, `try_emplace` keeps the old text, so views handed out
  // earlier stay valid. They also survive growth of the map, which never moves its elements.
  return converted_.try_emplace(index, std::move(text)).first->second;
}

std::optional<bool> Sheet::GetBool(int row, int column) const {
  const Cell cell = GetCell(row, column);
  if (cell.Value == 0) return std::nullopt;
  switch (cell.Type) {
    case CellType::Boolean:
    case CellType::NonNegativeInt:
    case CellType::RawInt:
      return cell.GetNumber() != 0;
    case CellType::Float:
      return tables_->Floats[cell.GetTableIndex()] != 0;
    default:
      return true;  // Any text or list counts as true.
  }
}

// `parse` handles cells with text and `convert` those with floats, so that each target type brings
// its own rules for both.
template <class T>
std::optional<T> Sheet::GetNumber(int row, int column,
                                  Numbers::ParseResult (*parse)(std::string_view, T&),
                                  T (*convert)(float)) const {
  const Cell cell = GetCell(row, column);
  if (cell.Value == 0) return std::nullopt;
  switch (cell.Type) {
    case CellType::Boolean:
    case CellType::NonNegativeInt:
    case CellType::RawInt:
      // A plain cast, so a negative number read as unsigned wraps around: -1 becomes 4294967295.
      return static_cast<T>(cell.GetNumber());
    case CellType::Float:
      return convert(tables_->Floats[cell.GetTableIndex()]);
    case CellType::String: {
      T parsed{};
      const bool is_number =
          parse(tables_->Strings[cell.GetTableIndex()], parsed) == Numbers::ParseResult::Ok;
      // Text that isn't a number counts as a missing value, without a warning.
      return is_number ? std::optional(parsed) : std::nullopt;
    }
    default:
      return std::nullopt;
  }
}

std::optional<int32_t> Sheet::GetInt(int row, int column) const {
  return GetNumber(row, column, &Numbers::ParseInt32, &Numbers::ToInt32);
}
std::optional<uint32_t> Sheet::GetUint(int row, int column) const {
  return GetNumber(row, column, &Numbers::ParseUInt32, &Numbers::ToUInt32);
}
std::optional<float> Sheet::GetFloat(int row, int column) const {
  // `T` is spelled out because it can't be deduced from a lambda, which only converts to a
  // function pointer once the type is known.
  return GetNumber<float>(row, column, &Numbers::ParseFloat, [](float value) { return value; });
}

std::optional<std::span<const std::string_view>> Sheet::GetStringArray(int row, int column) const {
  const Cell cell = GetCell(row, column);
  if (cell.Value == 0) return std::nullopt;
  if (cell.Type == CellType::StringArray) return tables_->StringArrays[cell.GetTableIndex()];
  ReportType(column, "a string array");
  return std::nullopt;
}

std::optional<std::span<const int32_t>> Sheet::GetIntArray(int row, int column) const {
  const Cell cell = GetCell(row, column);
  if (cell.Value == 0) return std::nullopt;
  if (cell.Type == CellType::RawIntArray) return tables_->RawIntArrays[cell.GetTableIndex()];
  // Files may keep int lists in two tables, and the column's type decides to which of them the
  // index belongs.
  if (cell.Type == CellType::NonNegativeIntArray) {
    return tables_->NonNegativeIntArrays[cell.GetTableIndex()];
  }
  ReportType(column, "an int array");
  return std::nullopt;
}

std::optional<std::span<const float>> Sheet::GetFloatArray(int row, int column) const {
  const Cell cell = GetCell(row, column);
  if (cell.Value == 0) return std::nullopt;
  if (cell.Type == CellType::FloatArray) return tables_->FloatArrays[cell.GetTableIndex()];
  ReportType(column, "a float array");
  return std::nullopt;
}

void Sheet::ReportType(int column, std::string_view expected) const {
  // One report per column, whichever list getter asks: after a failed `GetIntArray`, a failed
  // `GetFloatArray` on that column stays silent. Callers have already found a filled cell, so
  // `column` is in range.
  if (!reported_columns_.insert(column).second) return;
  const ColumnInfo& info = columns_[static_cast<size_t>(column)];
  Debug::LogErrorFormat("Sheet {0} Column {1} is a {2}, not {3}", name_, info.Name, info.Type,
                        expected);
}

int32_t Sheet::Cell::GetNumber() const {
  // Zero and positive numbers are stored increased by one, to keep 0 free for empty cells, while
  // negative ones are stored unchanged: 1 means 0, 5 means 4, and 0xFFFFFFFF means -1.
  const auto number = static_cast<int32_t>(Value);
  return number > 0 ? number - 1 : number;
}

Sheet::Cell Sheet::GetCell(int row, int column) const {
  const auto columns = static_cast<int>(columns_.size());
  // The checks come before the casts to `size_t`, which would turn a negative row or column into a
  // huge index.
  if (row < 0 || row >= row_count_ || column < 0 || column >= columns) return {};
  const auto index = static_cast<size_t>(column);
  return {columns_[index].Type, cells_[static_cast<size_t>(row) * columns_.size() + index]};
}

}  // namespace Pellix
