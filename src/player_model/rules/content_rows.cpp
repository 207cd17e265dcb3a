/*
 * Finds content rows by the values in their columns. The lookups by number, or by type and tier,
 * share one linear search and differ only in its condition, while `GetSortedMetadataByTime` goes
 * through a whole sheet to put its dated rows in order.
 */
#include "player_model/rules/content_rows.h"

#include <map>

#include "content/schema/characters_sheets.h"
#include "player_model/context/shared_context.h"
#include "player_model/rules/date_time_utils.h"

namespace Vantor::TarvoShared {

using Pellix::Row;

static const Row& FindRowIf(Pellix::SheetIndex sheet, auto&& matches) {
  for (const Row& row : GetContent().GetRows(sheet)) {
    if (matches(row)) return row;
  }
  // Callers can use the reference without a null check: they ask `Exists()`, or read an empty uid.
  return Row::GetMissing();
}

const Row& FindRow(Pellix::Column column, int32_t value) {
  return FindRowIf(column.Sheet, [&](const Row& row) { return row.GetInt(column) == value; });
}

const Row& GetLevelRow(int32_t level) { return FindRow(CharacterLevelTableColumnId::Level, level); }
const Row& GetRankRow(int32_t rank) { return FindRow(CharacterRankTableColumnId::Rank, rank); }
const Row& GetAccountLevelRow(int32_t level) { return FindRow(AccountLevelColumnId::Level, level); }

const Row& GetUpgradeTierRow(std::string_view type, int32_t tier) {
  return FindRowIf(SheetId::UpgradeSlotsTierTable, [&](const Row& row) {
    // Tiers are numbered within a slot type, so both values must match.
    return row.GetString(UpgradeSlotsTierTableColumnId::Type) == type &&
           row.GetInt(UpgradeSlotsTierTableColumnId::Tier) == tier;
  });
}

namespace MetadataUtils {

std::vector<RowTime> GetSortedMetadataByTime(Pellix::Column column) {
  std::map<int64_t, std::string_view> uids;
  for (const Row& row : GetContent().GetRows(column.Sheet)) {
    const std::string_view date = row.GetString(column, "");
    // The parsed times are the keys, so the map sorts by time, and a later row replaces an earlier
    // one with the same time.
    if (!date.empty()) uids[DateTimeUtils::ParseTime(date)] = row.GetUid();
  }
  std::vector<RowTime> rows;
  for (const auto& [time, uid] : uids) rows.push_back({time, uid});
  return rows;
}

}  // namespace MetadataUtils
}  // namespace Vantor::TarvoShared
