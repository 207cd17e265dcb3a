#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/math/numbers.h"
#include "platform/system/bytes.h"
#include "platform/text/enum_table.h"

namespace Pellix {

/// How a sheet file stores the cells of a column.
PELLIX_ENUM(CellType, String, Boolean, NonNegativeInt, RawInt, Float, StringArray,
            NonNegativeIntArray, RawIntArray, FloatArray);

/// Lists of different lengths, stored one after the other.
template <class T>
class ListTable {
 public:
  size_t GetCount() const { return ends_.size(); }
  std::span<const T> operator[](size_t i) const {
    const size_t begin = i == 0 ? 0 : ends_[i - 1];
    return std::span(items_).subspan(begin, ends_[i] - begin);
  }

  void Add(T item) { items_.push_back(item); }
  /// Makes one list of the items added since the last call.
  void EndList() { ends_.push_back(static_cast<uint32_t>(items_.size())); }

 private:
  std::vector<T> items_;
  std::vector<uint32_t> ends_;
};

/// The values to which the cells of a file's sheets refer.
struct SheetTables {
  explicit SheetTables(Bytes file) : File(std::move(file)) {}

  Bytes File;                        // Texts point into it.
  std::deque<std::string> Repaired;  // Texts that weren't valid UTF-8.
  std::vector<std::string_view> Strings;
  std::vector<float> Floats;
  ListTable<std::string_view> StringArrays;
  ListTable<int32_t> NonNegativeIntArrays;
  ListTable<int32_t> RawIntArrays;
  ListTable<float> FloatArrays;
};

/// One table of a sheet file. Every read converts the cell to the requested type. It returns
/// nothing if the cell is empty, outside the sheet or can't be converted.
class Sheet {
 public:
  struct ColumnInfo {
    std::string_view Name;
    CellType Type;
  };

  /// `cells`: row after row, one for each column.
  Sheet(std::string_view name, std::vector<ColumnInfo> columns, std::vector<uint32_t> cells,
        std::shared_ptr<const SheetTables> tables);

  std::string_view GetName() const { return name_; }
  const std::vector<ColumnInfo>& GetColumns() const { return columns_; }
  int GetRowCount() const { return row_count_; }
  /// -1 if there is none.
  int FindColumn(std::string_view name) const;
  /// The value of the first column. Empty, with a warning, for a row without a uid.
  std::optional<std::string_view> GetUid(int row) const;

  /// Numbers and bools become text, with a warning.
  std::optional<std::string_view> GetString(int row, int column) const;
  std::optional<bool> GetBool(int row, int column) const;
  std::optional<int32_t> GetInt(int row, int column) const;
  std::optional<uint32_t> GetUint(int row, int column) const;
  std::optional<float> GetFloat(int row, int column) const;
  // Empty if the column has another type, which is logged once.
  std::optional<std::span<const std::string_view>> GetStringArray(int row, int column) const;
  std::optional<std::span<const int32_t>> GetIntArray(int row, int column) const;
  std::optional<std::span<const float>> GetFloatArray(int row, int column) const;

 private:
  struct Cell {
    CellType Type = CellType::String;
    uint32_t Value = 0;  // 0 stands for an empty cell.

    /// For the types whose cells hold the number itself.
    int32_t GetNumber() const;
    size_t GetTableIndex() const { return Value - 1; }
  };
  /// Empty outside the sheet.
  Cell GetCell(int row, int column) const;
  std::optional<std::string_view> GetNumberAsText(int row, int column) const;
  template <class T>
  std::optional<T> GetNumber(int row, int column,
                             Numbers::ParseResult (*parse)(std::string_view, T&),
                             T (*convert)(float)) const;
  void ReportType(int column, std::string_view expected) const;

  std::string_view name_;
  std::vector<ColumnInfo> columns_;
  std::vector<uint32_t> cells_;
  int row_count_;
  std::shared_ptr<const SheetTables> tables_;
  mutable std::set<int> reported_columns_;
  // Numbers converted to texts, by cell. Kept, since callers get views of them.
  mutable std::unordered_map<size_t, std::string> converted_;
};

}  // namespace Pellix
