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

void References::AddRowsOf(const References& others) {
  for (const auto& [sheet, uids] : others.rows_) rows_[sheet].insert(uids.begin(), uids.end());
}

void References::AddReferencesOf(const References& others) {
  references_.insert(references_.end(), others.references_.begin(), others.references_.end());
}

void References::Check(Problems& problems) const {
  for (const Reference& reference : references_) {
    const auto has_row = [&](const std::string& sheet) { return HasRow(sheet, reference.Uid); };
    if (std::ranges::any_of(reference.Sheets, has_row)) continue;
    const bool is_own = outer_ && !outer_->rows_.contains(reference.Sheets[0]);
    reference.Cell.Report(
        Pellix::Format("there is no \"{0}\" in {1}{2}", reference.Uid,
                       Pellix::StringUtils::ListToString(reference.Sheets, " or "),
                       is_own ? " of " + place_ : ""),
        problems);
  }
}

bool References::HasRow(std::string_view sheet, std::string_view uid) const {
  const auto rows = rows_.find(sheet);
  return (rows != rows_.end() && rows->second.contains(uid)) ||
         (outer_ && outer_->HasRow(sheet, uid));
}

std::set<std::string> References::GetNamed(std::string_view sheet) const {
  std::set<std::string> uids;
  for (const Reference& reference : references_) {
    if (std::ranges::find(reference.Sheets, sheet) != reference.Sheets.end()) {
      uids.insert(reference.Uid);
    }
  }
  return uids;
}

}  // namespace Vantor
