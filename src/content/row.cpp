/*
 * Reads a row's values across all files that have the row. Each getter hands a reader of Sheet to
 * Find, which walks the layers from the newest file to older ones, and applies its fallback only
 * when no layer has a value.
 */
#include "content/row.h"

#include <cassert>
#include <functional>

#include "content/sheet.h"

namespace Pellix {

// Without a layer, Find's loop never starts, so each getter gives its fallback or nothing.
const Row& Row::GetMissing() {
  static const Row kMissing("", -1, {});
  return kMissing;
}

/// The first value that `read` finds in the column's cells, from the newest file to the oldest.
template <class Read>
auto Row::Find(Column column, Read read) const {
  std::invoke_result_t<Read, const Sheet&, int, int> value;
  for (const Layer* layer = &newest_; !value && layer && layer->Sheet; layer = layer->Older) {
    const BoundSheet& sheet = *layer->Sheet;
    assert(column.Sheet.Value == sheet.Index.Value && "the column belongs to another sheet");
    // The position is -1 if this file lacks the column; the reader must then return no value, so
    // that the search goes on.
    value = read(*sheet.Cells, layer->Row, sheet.Columns[static_cast<size_t>(column.Position)]);
  }
  return value;
}

std::optional<std::string_view> Row::GetString(Column column) const {
  return Find(column, std::mem_fn(&Sheet::GetString));
}
// A false in the newest file is a value too: it hides an older true, and the fallback is not used.
bool Row::GetBool(Column column, bool fallback) const {
  return Find(column, std::mem_fn(&Sheet::GetBool)).value_or(fallback);
}
int32_t Row::GetInt(Column column, int32_t fallback) const {
  return Find(column, std::mem_fn(&Sheet::GetInt)).value_or(fallback);
}
uint32_t Row::GetUint(Column column, uint32_t fallback) const {
  return Find(column, std::mem_fn(&Sheet::GetUint)).value_or(fallback);
}
float Row::GetFloat(Column column, float fallback) const {
  return Find(column, std::mem_fn(&Sheet::GetFloat)).value_or(fallback);
}
// An array without a value and one of length 0 look the same to the caller.
std::span<const std::string_view> Row::GetStringArray(Column column) const {
  return Find(column, std::mem_fn(&Sheet::GetStringArray))
      .value_or(std::span<const std::string_view>());
}
std::span<const int32_t> Row::GetIntArray(Column column) const {
  return Find(column, std::mem_fn(&Sheet::GetIntArray)).value_or(std::span<const int32_t>());
}
std::span<const float> Row::GetFloatArray(Column column) const {
  return Find(column, std::mem_fn(&Sheet::GetFloatArray)).value_or(std::span<const float>());
}

}  // namespace Pellix
