/*
 * Turns names from content into positions in a schema, by a linear search that gives nothing for
 * an unknown name.
 */
#include "content/schema.h"

#include <algorithm>

namespace Pellix {

std::optional<SheetIndex> FindSheet(Schema schema, std::string_view name) {
  const auto found = std::ranges::find(schema, name, &SheetSpec::Name);
  if (found == schema.end()) return std::nullopt;
  return SheetIndex(static_cast<int32_t>(found - schema.begin()));
}

std::optional<Column> FindColumn(Schema schema, SheetIndex sheet, std::string_view name) {
  // The sheet must belong to this schema, since its index is not checked.
  const std::span<const ColumnSpec> columns = GetSpec(schema, sheet).Columns;
  const auto found = std::ranges::find(columns, name, &ColumnSpec::Name);
  if (found == columns.end()) return std::nullopt;
  // The position counts the uid column, so "Uid" gives 0.
  return Column{sheet, static_cast<int32_t>(found - columns.begin())};
}

}  // namespace Pellix
