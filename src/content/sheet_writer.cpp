/*
 * Turns sheets in memory into the bytes of one file. Cells are encoded into a body first, and on
 * the way their texts, numbers and lists are gathered in tables without duplicates, to which the
 * body refers by index. Only then are the header, the tables and the body joined, as the tables
 * are complete only after the last cell. `MakeEmptySheets` prepares sheets with the columns of a
 * schema, whose rows the caller fills before `WriteSheetFile`.
 */
#include "content/sheet_writer.h"

#include <algorithm>
#include <cstring>
#include <map>

#include "content/qvy_file.h"
#include "content/sheet.h"

namespace Pellix {

namespace {

using Value = ColumnType::Value;
using Cell = SheetSource::Cell;

// Copies the value as it lies in memory, so the argument's type sets the width in the file and the
// machine's byte order sets the order of the bytes.
void AppendFixed(Bytes& file, const auto& value) {
  const auto* bytes = reinterpret_cast<const uint8_t*>(&value);
  file.insert(file.end(), bytes, bytes + sizeof value);
}

/// Seven bits a byte, the highest first; only the last byte has its top bit clear.
void AppendVariableLength(Bytes& file, uint32_t value) {
  // Tests all the remaining high bits, not just the current seven, so that zeros inside a number
  // are kept: 300 becomes 0x82 0x2C, and 16384 becomes 0x81 0x80 0x00. Five groups cover 32 bits.
  for (int shift = 28; shift > 0; shift -= 7) {
    if (value >> shift) file.push_back(static_cast<uint8_t>(0x80 | (value >> shift & 0x7F)));
  }
  file.push_back(value & 0x7F);
}

/// A table of the file, which holds each entry once.
template <class T>
class TableWriter {
 public:
  /// Adds the entry if it is new, and returns its index.
  uint32_t Add(const T& entry) {
    // Indexes count up in order of first use. `entries_` can point at the keys because a
    // `std::map` never moves them.
    const auto [place, is_new] =
        indexes_.try_emplace(entry, static_cast<uint32_t>(entries_.size()));
    if (is_new) entries_.push_back(&place->first);
    return place->second;
  }

  // `write_entry` gets just the entry and must append to the same `file` itself. An empty table
  // still writes its count of 0.
  void Write(Bytes& file, auto&& write_entry) const {
    AppendFixed(file, static_cast<uint32_t>(entries_.size()));
    for (const T* entry : entries_) write_entry(*entry);
  }

 private:
  struct Less {
    // By bits, since a table may contain NaN.
    bool operator()(float a, float b) const { return std::memcmp(&a, &b, sizeof a) < 0; }
    // This order only serves the lookup; entries are written in the order in which they were
    // added. With `<` on floats, a NaN would seem equal to any number and get its index.
    bool operator()(const auto& a, const auto& b) const { return a < b; }
  };
  std::map<T, uint32_t, Less> indexes_;
  std::vector<const T*> entries_;
};

class FileWriter {
 public:
  Bytes Write(std::span<const SheetSource> sheets) {
    // The tables come first in the file, but are only filled while the cells are written.
    Bytes body;
    AppendVariableLength(body, static_cast<uint32_t>(sheets.size()));
    // Names of sheets and columns are plain indexes into the strings, not increased by one as in
    // cells, since a name can't be missing.
    for (const SheetSource& sheet : sheets) AppendVariableLength(body, strings_.Add(sheet.Name));
    for (const SheetSource& sheet : sheets) AppendSheet(body, sheet);
    body.push_back(0);

    Bytes file = ToBytes("QVY");
    file.push_back(QvyFile::EXTRA_ARRAYS_VERSION);
    // The order of the tables is part of the format, as nothing in the file labels them. Lengths
    // of texts count bytes, and no terminator follows.
    strings_.Write(file, [&](const std::string& text) {
      AppendVariableLength(file, static_cast<uint32_t>(text.size()));
      file.insert(file.end(), text.begin(), text.end());
    });
    ints_.Write(file, [&](int32_t value) { AppendFixed(file, value); });
    floats_.Write(file, [&](float value) { AppendFixed(file, value); });
    const auto write_array = [&](const std::vector<uint32_t>& items) {
      AppendVariableLength(file, static_cast<uint32_t>(items.size()));
      for (const uint32_t item : items) AppendVariableLength(file, item);
    };
    string_arrays_.Write(file, write_array);
    AppendFixed(file, uint32_t{0});  // No non-negative arrays: the next table has all int arrays.
    int_arrays_.Write(file, write_array);
    float_arrays_.Write(file, write_array);
    file.insert(file.end(), body.begin(), body.end());
    return file;
  }

 private:
  // Every row needs a cell for each column, even if it is empty, since `row[i]` isn't checked. The
  // number of a `CellType` goes into the file, so reordering that enum changes the format.
  void AppendSheet(Bytes& body, const SheetSource& sheet) {
    std::vector<CellType> types;
    AppendVariableLength(body, static_cast<uint32_t>(sheet.Columns.size()));
    for (size_t i = 0; i < sheet.Columns.size(); i++) {
      types.push_back(ChooseType(sheet, i));
      body.push_back(static_cast<uint8_t>(types[i]));
      AppendVariableLength(body, strings_.Add(sheet.Columns[i].Name));
    }
    // Counts cells, not rows: 3 rows of 4 columns give 12.
    AppendVariableLength(body, static_cast<uint32_t>(sheet.Rows.size() * types.size()));
    for (const std::vector<Cell>& row : sheet.Rows) {
      for (size_t i = 0; i < types.size(); i++) AppendCell(body, types[i], row[i]);
    }
  }

  static CellType ChooseType(const SheetSource& sheet, size_t column) {
    const SheetSource::Column& info = sheet.Columns[column];
    switch (info.Holds) {
      case Value::String:
        return info.IsList ? CellType::StringArray : CellType::String;
      case Value::Bool:
        return CellType::Boolean;
      case Value::Float:
        return info.IsList ? CellType::FloatArray : CellType::Float;
      case Value::Int:
        break;
    }
    if (info.IsList) return CellType::RawIntArray;
    // A single negative number moves the whole column to `RawInt`, whose cells refer to the table
    // of ints. Stored directly, -1 would become 4294967295, and the added one would wrap it to 0,
    // an empty cell.
    const bool has_negative = std::ranges::any_of(sheet.Rows, [&](const std::vector<Cell>& row) {
      const auto* value = std::get_if<int32_t>(&row[column]);
      return value && *value < 0;
    });
    return has_negative ? CellType::RawInt : CellType::NonNegativeInt;
  }

  // An empty text or list isn't an empty cell: it gets a table entry of length 0 and a reference
  // to it.
  void AppendCell(Bytes& body, CellType type, const Cell& cell) {
    if (std::holds_alternative<std::monostate>(cell)) {
      body.push_back(0);
      return;
    }
    // References and plain values are stored increased by one, since 0 means an empty cell.
    AppendVariableLength(body, 1 + GetCellValue(type, cell));
  }

  // Returns bools and non-negative ints themselves, and for other types the index of a table
  // entry, which it adds if needed. The cell must hold the alternative that fits the type, or
  // `std::get` throws.
  uint32_t GetCellValue(CellType type, const Cell& cell) {
    switch (type) {
      case CellType::Boolean:
        return std::get<bool>(cell) ? 1 : 0;
      case CellType::NonNegativeInt:
        return static_cast<uint32_t>(std::get<int32_t>(cell));
      case CellType::RawInt:
        return ints_.Add(std::get<int32_t>(cell));
      case CellType::String:
        return strings_.Add(std::get<std::string>(cell));
      case CellType::Float:
        return floats_.Add(std::get<float>(cell));
      case CellType::StringArray:
        return AddArray(std::get<std::vector<std::string>>(cell), strings_, string_arrays_);
      case CellType::FloatArray:
        return AddArray(std::get<std::vector<float>>(cell), floats_, float_arrays_);
      default:
        return AddArray(std::get<std::vector<int32_t>>(cell), ints_, int_arrays_);
    }
  }

  using Indexes = std::vector<uint32_t>;
  // Lists are stored as indexes of their items, so they share entries with single cells. With an
  // empty table, {7, 7, 3} adds 7 and 3 and becomes the list 0, 0, 1.
  template <class T>
  static uint32_t AddArray(const std::vector<T>& items, TableWriter<T>& table,
                           TableWriter<Indexes>& arrays) {
    Indexes indexes;
    for (const T& item : items) indexes.push_back(table.Add(item));
    return arrays.Add(indexes);
  }

  // Shared by all sheets of the file and never cleared, so a writer serves for one call of
  // `Write`.
  TableWriter<std::string> strings_;
  TableWriter<int32_t> ints_;
  TableWriter<float> floats_;
  // Kept apart although the types are equal, since the same indexes mean texts in one table and
  // numbers in another.
  TableWriter<Indexes> string_arrays_;
  TableWriter<Indexes> int_arrays_;
  TableWriter<Indexes> float_arrays_;
};

}  // namespace

// Sheets and columns keep the order of the schema, and names are copied into the new sheets.
std::vector<SheetSource> MakeEmptySheets(Schema schema) {
  std::vector<SheetSource> sheets;
  for (const SheetSpec& spec : schema) {
    SheetSource& sheet = sheets.emplace_back();
    sheet.Name = spec.Name;
    for (const ColumnSpec& column : spec.Columns) {
      sheet.Columns.push_back({std::string(column.Name), column.Type.Holds, column.Type.IsList});
    }
  }
  return sheets;
}

// A new writer for each call starts with empty tables, so no entries carry over from an earlier
// file.
Bytes WriteSheetFile(std::span<const SheetSource> sheets) { return FileWriter().Write(sheets); }

}  // namespace Pellix
