#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "content/schema.h"
#include "platform/system/bytes.h"

namespace Pellix {

/// A table to be written into a sheet file.
struct SheetSource {
  using Cell = std::variant<std::monostate, std::string, bool, int32_t, float,
                            std::vector<std::string>, std::vector<int32_t>, std::vector<float>>;
  struct Column {
    std::string Name;
    ColumnType::Value Holds = ColumnType::Value::String;
    bool IsList = false;
  };

  std::string Name;
  std::vector<Column> Columns;  // The first one holds the uids.
  /// Each row has a cell for each column: empty, or of the column's type.
  std::vector<std::vector<Cell>> Rows;
};

/// The schema's sheets, without rows.
std::vector<SheetSource> MakeEmptySheets(Schema schema);

/// A file that `QvyFile` can read.
Bytes WriteSheetFile(std::span<const SheetSource> sheets);

}  // namespace Pellix
