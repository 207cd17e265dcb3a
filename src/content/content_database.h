#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "content/schema.h"
#include "platform/bytes.h"

namespace Pellix {

class Sheet;

/// A sheet of a file, with the places of the schema's columns in it.
struct ContentSheet {
  std::shared_ptr<const Sheet> Cells;
  std::vector<int16_t> Columns;  // By position; -1 where the file lacks the column.
};

/// What files say about one uid. Where several do, the newest counts that has a value for the
/// column asked for.
class Row {
 public:
  /// The row that no file has: all its columns are empty.
  static const Row& GetMissing();

  bool Exists() const { return newest_.Sheet != nullptr; }
  std::string_view GetUid() const { return uid_; }
  /// The row's place in the file that had it first, from 0; -1 for a missing row.
  int GetOrder() const;

  // The value, converted if need be, or nothing. Texts and arrays live as long as the database.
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
  friend class ContentDatabase;

  /// What one file says.
  struct Layer {
    const ContentSheet* Sheet = nullptr;
    int Row = -1;
    const Layer* Older = nullptr;
  };

  template <class Read>
  auto Find(Column column, Read read) const;

  std::string_view uid_;
  Layer newest_;
};

/// Tables of content, read from one or more sheet files. A later file patches the earlier ones: it
/// adds sheets and rows and replaces single cells, but takes nothing away.
class ContentDatabase {
 public:
  using Rows = std::deque<Row>;

  /// Holds what the schema names; other sheets and columns of the files are left out.
  explicit ContentDatabase(Schema schema);
  ContentDatabase(const ContentDatabase&) = delete;
  ContentDatabase& operator=(const ContentDatabase&) = delete;
  ~ContentDatabase();

  /// False, with the reason in the log, when the file cannot be read; nothing has changed then.
  [[nodiscard]] bool ApplyPatch(Bytes file);

  Schema GetSchema() const { return schema_; }

  /// In the order of arrival.
  const Rows& GetRows(SheetIndex sheet) const { return GetTable(sheet).Rows; }
  /// Never fails: what is not there reads as empty. Whoever reads many columns asks once.
  const Row& GetRow(SheetIndex sheet, std::string_view uid) const;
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
  struct Table {
    ContentDatabase::Rows Rows;
    std::unordered_map<std::string_view, Row*> RowsByUid;
  };

  const Table& GetTable(SheetIndex sheet) const;
  void AddSheet(std::shared_ptr<const Sheet> sheet);

  Schema schema_;
  std::vector<Table> tables_;        // By sheet index.
  std::deque<ContentSheet> sheets_;  // Of all files.
  std::deque<Row::Layer> older_layers_;
};

}  // namespace Pellix
