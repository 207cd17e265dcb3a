#pragma once

#include <vector>

#include "problems.h"
#include "source_table.h"

namespace Vantor {

/// Makes the further rows of all that comes again, from 2025 to the end of 2045:
///
///     [Newspaper]  | StartTime                             | EndTime
///     news_regatta | 2026-06-13T00:00:00.000 every 28 days | 2026-06-27T00:00:00.000
///
/// Each time is a row of its own, "news_regatta_20260711", with all dates moved along. So are its
/// cells in other tables, and cells that name something that comes again as often then name that of
/// the same time. In lists that are written one entry a line, it is the entry that comes again.
void RepeatRows(std::vector<SourceTable>& tables, Problems& problems);

}  // namespace Vantor
