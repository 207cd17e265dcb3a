#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/blueprints/setting_value.h"
#include "source_table.h"

namespace Vantor {

/// A row of a `SourceTable`. The table must outlive the row, which points into it.
class ArtRow {
 public:
  /// Rows without a uid get the uid of the row above.
  static std::vector<ArtRow> GetAll(const SourceTable& table, Problems* problems);

  const std::string& GetUid() const { return uid_; }
  /// Whether each row of the table adds something new, even under the same uid.
  bool IsEntry() const { return table_->HasEntries; }
  const std::vector<std::string>& GetColumns() const { return table_->Columns; }
  void Report(std::string_view problem) const { problems_->Add(row_->Place, problem); }

  /// Empty for a column that the table lacks.
  std::string GetText(std::string_view column) const;
  /// Returns `missing` if the cell is empty or, except for lists, invalid. Reports invalid cells.
  template <class T>
  T Get(std::string_view column, T missing = {}) const {
    const std::string text = GetText(column);
    const Pellix::AssetFinder no_assets;
    if (!text.empty() && !Pellix::SettingValue{text, no_assets}.Read(missing)) {
      Report("\"" + text + "\" cannot be " + std::string(column));
    }
    return missing;
  }

 private:
  ArtRow(const SourceTable* table, const SourceTable::Row* row, std::string uid, Problems* problems)
      : table_(table), row_(row), uid_(std::move(uid)), problems_(problems) {}

  const SourceTable* table_;
  const SourceTable::Row* row_;
  std::string uid_;
  Problems* problems_;
};

}  // namespace Vantor
