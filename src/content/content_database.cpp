/*
 * Keeps one `RowTable` for each sheet of the schema and patches them from sheet files.
 * `ApplyPatch` parses a file and passes its sheets to `AddSheet`, which matches them to the schema
 * by name; the const getters then read from the tables.
 */
#include "content/content_database.h"

#include <atomic>
#include <cassert>

#include "content/content_revision.h"
#include "content/qvy_file.h"
#include "content/sheet.h"

namespace Pellix {

// One counter for all databases, so a change to any of them outdates every cache that compares it.
static std::atomic<uint64_t> revision = 0;

uint64_t GetContentRevision() { return revision; }

ContentDatabase::ContentDatabase(Schema schema) : schema_(schema), tables_(schema.size()) {
  revision++;
}
ContentDatabase::~ContentDatabase() = default;

bool ContentDatabase::ApplyPatch(Bytes file) {
  const QvyFile patch(std::move(file));
  for (const auto& sheet : patch.GetAllSheets()) AddSheet(sheet);
  // Comes after the tables are patched, so that the new number isn't seen before the new content.
  revision++;
  return patch.HasSheets();
}

std::vector<std::string_view> ContentDatabase::GetAllUids(SheetIndex sheet) const {
  std::vector<std::string_view> uids;
  for (const Row& row : GetRows(sheet)) uids.push_back(row.GetUid());
  return uids;
}

const RowTable& ContentDatabase::GetTable(SheetIndex sheet) const {
  assert(static_cast<size_t>(sheet.Value) < tables_.size() && "the sheet is of another schema");
  return tables_[static_cast<size_t>(sheet.Value)];
}

void ContentDatabase::AddSheet(std::shared_ptr<const Sheet> sheet) {
  const std::optional<SheetIndex> index = FindSheet(schema_, sheet->GetName());
  if (!index) return;
  std::vector<int> columns = {0};  // The first column holds the uid, whatever its name.
  for (const ColumnSpec& column : GetSpec(schema_, *index).Columns.subspan(1)) {
    // Pushed for a missing column too, so that positions in `columns` keep matching the schema's.
    columns.push_back(sheet->FindColumn(column.Name));
  }
  tables_[static_cast<size_t>(index->Value)].Patch({*index, std::move(sheet), std::move(columns)});
}

}  // namespace Pellix
