#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "content/content_database.h"

namespace Vantor::TarvoShared {

// Prices and levels are found by what they are for. Where no row says it, these give the missing
// one.

/// The first row with this number in the column.
const Pellix::Row& FindRow(Pellix::Column column, int32_t value);

/// What a character needs to reach a level, in experience since the one before.
const Pellix::Row& GetLevelRow(int32_t level);
/// What it needs to reach a rank; for the first one, to join the player.
const Pellix::Row& GetRankRow(int32_t rank);
/// What a slot of this type needs to reach a tier.
const Pellix::Row& GetUpgradeTierRow(std::string_view type, int32_t tier);
/// What an account needs to leave a level.
const Pellix::Row& GetAccountLevelRow(int32_t level);

namespace MetadataUtils {

struct RowTime {
  int64_t Time;
  std::string_view Uid;
};
/// The rows of a sheet by a column with dates, earliest first. Of those at the same time the last
/// one counts; those without a date are left out.
std::vector<RowTime> GetSortedMetadataByTime(Pellix::Column column);

}  // namespace MetadataUtils
}  // namespace Vantor::TarvoShared
