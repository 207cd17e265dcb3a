#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "content/row.h"
#include "content/row_table.h"
#include "content/schema.h"
#include "platform/system/bytes.h"

namespace Pellix {

/// Tables of content, read from one or more sheet files. A later file patches the earlier ones: it
/// adds sheets and rows and replaces single cells, but takes nothing away.
class ContentDatabase {
 public:
  using Rows = RowTable::Rows;

  /// Holds what the schema names; other sheets and columns of the files are left out.
  explicit ContentDatabase(Schema schema);
  ContentDatabase(const ContentDatabase&) = delete;
  ContentDatabase& operator=(const ContentDatabase&) = delete;
  ~ContentDatabase();

  /// False if the file has no sheets, or cannot be read, which is logged; then nothing has changed.
  /// Rows, texts and arrays that were returned before stay valid.
  [[nodiscard]] bool ApplyPatch(Bytes file);

  Schema GetSchema() const { return schema_; }

  /// The sheet's rows, in the order in which files have added them.
  const Rows& GetRows(SheetIndex sheet) const { return GetTable(sheet).GetRows(); }
  /// In the order of `GetRows`.
  std::vector<std::string_view> GetAllUids(SheetIndex sheet) const;
  /// Never fails: a missing row reads as empty. To read many columns, get the row once.
  const Row& GetRow(SheetIndex sheet, std::string_view uid) const {
    return GetTable(sheet).Find(uid);
  }
  bool HasUid(SheetIndex sheet, std::string_view uid) const { return GetRow(sheet, uid).Exists(); }

  // For a single column of a row.
  std::optional<std::string_view> GetString(std::string_view uid, Column column) const {
    return GetRow(column.Sheet, uid).GetString(column);
  }
  std::string_view GetString(std::string_view uid, Column column, std::string_view fallback) const {
    return GetRow(column.Sheet, uid).GetString(column, fallback);
  }
  bool GetBool(std::string_view uid, Column column, bool fallback = false) const {
    return GetRow(column.Sheet, uid).GetBool(column, fallback);
  }
  int32_t GetInt(std::string_view uid, Column column, int32_t fallback = 0) const {
    return GetRow(column.Sheet, uid).GetInt(column, fallback);
  }
  uint32_t GetUint(std::string_view uid, Column column, uint32_t fallback = 0) const {
    return GetRow(column.Sheet, uid).GetUint(column, fallback);
  }
  float GetFloat(std::string_view uid, Column column, float fallback = 0) const {
    return GetRow(column.Sheet, uid).GetFloat(column, fallback);
  }
  std::span<const std::string_view> GetStringArray(std::string_view uid, Column column) const {
    return GetRow(column.Sheet, uid).GetStringArray(column);
  }
  std::span<const int32_t> GetIntArray(std::string_view uid, Column column) const {
    return GetRow(column.Sheet, uid).GetIntArray(column);
  }
  std::span<const float> GetFloatArray(std::string_view uid, Column column) const {
    return GetRow(column.Sheet, uid).GetFloatArray(column);
  }

 private:
  const RowTable& GetTable(SheetIndex sheet) const;
  void AddSheet(std::shared_ptr<const Sheet> sheet);

  Schema schema_;
  std::vector<RowTable> tables_;  // By sheet index.
};

}  // namespace Pellix
