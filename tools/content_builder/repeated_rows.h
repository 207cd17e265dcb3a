#pragma once

#include <vector>

#include "problems.h"
#include "source_table.h"

namespace Vantor {

/// Adds the repetitions of all rows with a period, from 2025 to the end of 2045:
///
///     [Newspaper]  | StartTime                             | EndTime
///     news_regatta | 2026-06-13T00:00:00.000 every 28 days | 2026-06-27T00:00:00.000
///
/// Each repetition is a row of its own, "news_regatta_20260711", with all dates moved. Its lines in
/// other tables are repeated, too. Where their cells name another repeated row, the copies name
/// that row's repetition of the same time. In lists that are written one entry a line, only the
/// entry is repeated.
void RepeatRows(std::vector<SourceTable>& tables, Problems& problems);

}  // namespace Vantor
