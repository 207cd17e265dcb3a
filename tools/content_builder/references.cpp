#include "references.h"

#include <algorithm>

#include "core/utils/string_utils.h"
#include "platform/text/format.h"

namespace Vantor {

void References::Add(const CellName& cell, const Pellix::ColumnType& type, std::string_view uid) {
  Reference& reference = references_.emplace_back(Reference{cell, {}, std::string(uid)});
  for (const std::string_view sheet : type.Refers) {
    if (!sheet.empty()) reference.Sheets.emplace_back(sheet);
  }
}

void References::Check(Problems& problems) const {
  for (const Reference& reference : references_) {
    const auto has_row = [&](const std::string& sheet) { return HasRow(sheet, reference.Uid); };
    if (std::ranges::any_of(reference.Sheets, has_row)) continue;
    reference.Cell.Report(
        Pellix::Format("there is no \"{0}\" in {1}", reference.Uid,
                       Pellix::StringUtils::ListToString(reference.Sheets, " or ")),
        problems);
  }
}

bool References::HasRow(std::string_view sheet, std::string_view uid) const {
  const auto rows = rows_.find(sheet);
  return (rows != rows_.end() && rows->second.contains(uid)) ||
         (outer_ && outer_->HasRow(sheet, uid));
}

}  // namespace Vantor
