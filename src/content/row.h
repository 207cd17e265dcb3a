#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "content/schema.h"

namespace Pellix {

class Sheet;

/// A sheet of a file, with the indexes that the schema's columns have in it.
struct BoundSheet {
  SheetIndex Index;
  std::shared_ptr<const Sheet> Cells;
  std::vector<int> Columns;  // By `Column::Position`; -1 where the file lacks the column.
};

/// All files' values for one uid. For each column, the newest file that has a value counts. Reading
/// a value looks up no names, and rarely allocates memory.
class Row {
 public:
  /// One file's values.
  struct Layer {
    const BoundSheet* Sheet = nullptr;
    int Row = -1;
    const Layer* Older = nullptr;
  };

  /// Stands for rows that don't exist. All its columns are empty.
  static const Row& GetMissing();

  /// The objects that `layer` points at must outlive the row.
  Row(std::string_view uid, int order, const Layer& layer)
      : uid_(uid), order_(order), newest_(layer) {}

  bool Exists() const { return newest_.Sheet != nullptr; }
  std::string_view GetUid() const { return uid_; }
  /// The row's index in its sheet, counted from 0 across all files; -1 for a missing row. The peers
  /// of a match identify characters, objects and buffs by it.
  int GetOrder() const { return order_; }

  // The value, converted if need be. If there is none, `fallback` or nothing. `column` must be one
  // of the row's own sheet. Texts and arrays live as long as the database.
  std::optional<std::string_view> GetString(Column column) const;
  std::string_view GetString(Column column, std::string_view fallback) const {
    return GetString(column).value_or(fallback);
  }
  bool GetBool(Column column, bool fallback = false) const;
  int32_t GetInt(Column column, int32_t fallback = 0) const;
  uint32_t GetUint(Column column, uint32_t fallback = 0) const;
  float GetFloat(Column column, float fallback = 0) const;
  std::span<const std::string_view> GetStringArray(Column column) const;
  std::span<const int32_t> GetIntArray(Column column) const;
  std::span<const float> GetFloatArray(Column column) const;

 private:
  friend class RowTable;

  template <class Read>
  auto Find(Column column, Read read) const;

  std::string_view uid_;
  int order_;
  Layer newest_;
};

}  // namespace Pellix
