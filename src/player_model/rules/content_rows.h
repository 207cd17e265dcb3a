#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "content/content_database.h"

namespace Vantor::TarvoShared {

// These find the rows of prices and levels. Without a matching row they return the missing row.

/// The first row with this number in the column.
const Pellix::Row& FindRow(Pellix::Column column, int32_t value);

/// The row with the experience that takes a character from the previous level to `level`.
const Pellix::Row& GetLevelRow(int32_t level);
/// The row with the price of a rank. The first rank's price is for unlocking the character.
const Pellix::Row& GetRankRow(int32_t rank);
/// The row with the price of a tier for slots of this type.
const Pellix::Row& GetUpgradeTierRow(std::string_view type, int32_t tier);
/// The row with the experience that an account needs to leave a level.
const Pellix::Row& GetAccountLevelRow(int32_t level);

namespace MetadataUtils {

struct RowTime {
  int64_t Time;
  std::string_view Uid;
};
/// The rows that have a date in the column, earliest first. Of rows with the same date, only the
/// last one is listed.
std::vector<RowTime> GetSortedMetadataByTime(Pellix::Column column);

}  // namespace MetadataUtils
}  // namespace Vantor::TarvoShared
