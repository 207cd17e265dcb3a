#include "content/content_database.h"

#include <algorithm>

#include "content/qvy_file.h"
#include "content/sheet.h"
#include "core/logging/debug.h"

namespace Pellix {

const Row& Row::GetMissing() {
  static const Row kMissing;
  return kMissing;
}

int Row::GetOrder() const {
  const Layer* layer = &newest_;
  while (layer->Older) layer = layer->Older;
  return layer->Row;
}

/// What `read` makes of the newest cell of which it makes something.
template <class Read>
auto Row::Find(Column column, Read read) const {
  std::invoke_result_t<Read, const Sheet&, int, int> value;
  for (const Layer* layer = &newest_; !value && layer && layer->Sheet; layer = layer->Older) {
    const ContentSheet& sheet = *layer->Sheet;
    value = read(*sheet.Cells, layer->Row, sheet.Columns[static_cast<size_t>(column.Position)]);
  }
  return value;
}

std::optional<std::string_view> Row::GetString(Column column) const {
  return Find(column, std::mem_fn(&Sheet::GetString));
}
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

ContentDatabase::ContentDatabase(Schema schema) : schema_(schema), tables_(schema.size()) {}
ContentDatabase::~ContentDatabase() = default;

bool ContentDatabase::ApplyPatch(Bytes file) {
  const QvyFile patch(std::move(file));
  for (const auto& sheet : patch.GetAllSheets()) AddSheet(sheet);
  return patch.HasSheets();
}

const ContentDatabase::Table& ContentDatabase::GetTable(SheetIndex sheet) const {
  return tables_.at(static_cast<size_t>(sheet.Value));
}

const Row& ContentDatabase::GetRow(SheetIndex sheet, std::string_view uid) const {
  const auto& rows = GetTable(sheet).RowsByUid;
  const auto found = rows.find(uid);
  return found == rows.end() ? Row::GetMissing() : *found->second;
}

void ContentDatabase::AddSheet(std::shared_ptr<const Sheet> sheet) {
  const auto spec = std::ranges::find(schema_, sheet->GetName(), &SheetSpec::Name);
  if (spec == schema_.end()) return;
  Table& table = tables_[static_cast<size_t>(spec - schema_.begin())];

  ContentSheet& added = sheets_.emplace_back();
  for (const ColumnSpec& column : spec->Columns) {
    added.Columns.push_back(static_cast<int16_t>(sheet->FindColumn(column.Name)));
  }
  // The first column holds the uid, whatever its name.
  added.Columns[0] = 0;
  added.Cells = std::move(sheet);

  const int row_count = added.Cells->GetRowCount();
  table.RowsByUid.reserve(table.RowsByUid.size() + static_cast<size_t>(row_count));
  for (int i = 0; i < row_count; i++) {
    const std::optional<std::string_view> uid = added.Cells->GetUid(i);
    if (!uid) continue;
    Row*& row = table.RowsByUid[*uid];
    if (!row) {
      row = &table.Rows.emplace_back();
      row->uid_ = *uid;
    } else if (row->newest_.Sheet == &added) {
      Debug::LogWarningFormat("Ignoring duplicate row {0} uid {1} in sheet {2}",
                              static_cast<size_t>(i) * added.Cells->GetColumns().size(), *uid,
                              added.Cells->GetName());
      continue;
    }
    const Row::Layer* older = row->Exists() ? &older_layers_.emplace_back(row->newest_) : nullptr;
    row->newest_ = {&added, i, older};
  }
}

}  // namespace Pellix
